import { Alert, Stack, Text } from '@mantine/core'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'
import { poolOf } from '../../prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../queries.ts'
import { TournamentPayouts } from '../../TournamentPayouts.tsx'
import { entrantName } from '../entrant-name.ts'
import { findBubble, isLeft, rpsPoolOf } from './figures.ts'

const BUBBLE = {
  bubble: ['BUBBLE!', 'Ещё 1 вылет до призовой зоны', 'warning'],
  'in the money': ['IN THE MONEY!', 'Все оставшиеся игроки в призах', 'live'],
} as const

interface TournamentLobbyPrizesTabProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
}

export function TournamentLobbyPrizesTab({ tournament, entries }: TournamentLobbyPrizesTabProps) {
  const { buy_in, payouts, tickets_for_top } = tournament
  const bubble = findBubble(entries.filter(isLeft).length, payouts.length)
  const [title, text, color] = bubble ? BUBBLE[bubble] : []
  const rps = rpsPoolOf(buy_in, entries.length)
  return (
    <Stack gap="md">
      {title && (
        <Alert title={title} color={color}>
          {text}
        </Alert>
      )}
      <Figures
        items={[
          ['Призовой фонд', `${formatNumber(poolOf(tournament))} 💎`],
          ['Призовых мест', payouts.length],
          ['Билеты топ', tickets_for_top || '—'],
        ]}
      />
      <TournamentPayouts
        tournament={tournament}
        winnerOf={(place) => {
          const winner = entries.find(({ finish_position }) => finish_position === place)
          return winner && entrantName(winner)
        }}
      />
      {tickets_for_top > 0 && <Text>🎟️ Топ-{tickets_for_top} получают входы на офлайн турниры</Text>}
      {rps > 0 && (
        <Text size="sm" c="dimmed">
          Общий RPS пул: {formatNumber(rps)} RPS ({entries.length} участников)
        </Text>
      )}
    </Stack>
  )
}

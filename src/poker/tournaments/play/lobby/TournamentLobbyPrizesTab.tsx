/*
 * Shows what a tournament pays: figures on the pool and the paid places, an alert when the prizes
 * are near or reached, the payouts, and what one buy-in adds in points. The alert compares those
 * still in with the number of payouts, while the pool goes by all entries.
 */
import { Alert, Stack, Text } from '@mantine/core'
import { formatRps } from '@/tournament/record/money.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber, PARTICIPANTS } from '@/ui/text/format.ts'
import { isInPlay } from '../../online-entry.ts'
import { findPointsPool, findPrizes, pointsFor, prizesFigure } from '../../prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../queries.ts'
import { TournamentPayouts } from '../../TournamentPayouts.tsx'
import { findBubble, isLeft } from './figures.ts'

/**
 * Title, text and colour of the alert. The keys have to match the results of findBubble word for
 * word.
 */
const BUBBLE = {
  bubble: ['BUBBLE!', 'Ещё 1 вылет до призовой зоны', 'warning'],
  'in the money': ['IN THE MONEY!', 'Все оставшиеся игроки в призах', 'live'],
} as const

interface TournamentLobbyPrizesTabProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
  playerId: string | null
}

export function TournamentLobbyPrizesTab({ tournament, entries, playerId }: TournamentLobbyPrizesTabProps) {
  const { buy_in, payouts, status, tickets_for_top } = tournament
  // False where the tournament isn't in play, whatever the counts. With 2 payouts, 4 players left
  // give null, 3 the bubble, and 2 or 1 in the money.
  const bubble = isInPlay(status) && findBubble(entries.filter(isLeft).length, payouts.length)
  // Without a state all three are undefined, and the missing title keeps the alert away.
  const [title, text, color] = bubble ? BUBBLE[bubble] : []
  return (
    <Stack gap="md">
      <SectionHeading level={3} title="RPS Призовой фонд" />
      <Figures
        items={[
          prizesFigure(tournament, entries.length),
          ['Игроков', entries.length],
          ['Призовых мест', findPrizes(tournament, entries.length).length],
          ['Билеты топ', tickets_for_top || '—'],
        ]}
      />
      {tickets_for_top > 0 && <Text>🎟️ Топ-{tickets_for_top} получают входы на офлайн турниры</Text>}
      {title && (
        <Alert title={title} color={color}>
          {text}
        </Alert>
      )}
      <TournamentPayouts tournament={tournament} entries={entries} playerId={playerId} />
      <Text size="sm" c="dimmed">
        {formatNumber(buy_in)} 💎 = {formatRps(pointsFor(buy_in))} за участника
        <br />
        Общий RPS пул: {formatRps(findPointsPool(tournament, entries.length))} (
        {counted(entries.length, PARTICIPANTS)})
      </Text>
    </Stack>
  )
}

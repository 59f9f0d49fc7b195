/*
 * Renders the summary at the top of a tournament's lobby: its status and description, four main
 * figures and a row of badges. It holds no state of its own and works everything out on each
 * render from the tournament and its entries. The stack figures come from findStacks, which looks
 * only at those still in, while the points pool and the prizes go by the number of all entries.
 */
import { Badge, Group, Progress, Stack, Text } from '@mantine/core'
import { Fragment } from 'react'
import { formatRps } from '@/tournament/record/money.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { formatPrice } from '../../facts.ts'
import { OnlineStatusBadge } from '../../OnlineStatusBadge.tsx'
import { findPointsPool, formatPrizes } from '../../prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../queries.ts'
import { inBigBlinds } from '../standing.ts'
import { findStacks } from './figures.ts'

interface TournamentLobbyHeaderProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
}

export function TournamentLobbyHeader({ tournament, entries }: TournamentLobbyHeaderProps) {
  const { small_blind, big_blind, ante, max_players, tickets_for_top, late_registration_level } = tournament
  // An empty stack that is still in counts for the average but not for the smallest: 700, 0 and
  // 300 give 3 left, an average of 333 and a smallest of 300.
  const { left, average, largest, smallest } = findStacks(entries)
  // A fact that doesn't apply is false and is filtered out, so it leaves no empty badge. The text
  // is also the badge's React key, so no two facts may read alike.
  const facts = [
    tickets_for_top > 0 && `🎟️ Топ-${tickets_for_top} → входы на офлайн`,
    `Стартовые фишки: ${formatNumber(tournament.starting_chips)}`,
    `Макс: ${formatNumber(largest)}`,
    `Мин: ${formatNumber(smallest)}`,
    tournament.rebuy_enabled && 'Ребай',
    tournament.addon_enabled && 'Аддон',
    tournament.late_registration_enabled && `Late Reg (до ур. ${late_registration_level})`,
  ].filter((fact) => fact !== false)
  // A current_level of null is shown as level 1, and an ante of 0 is left out.
  return (
    <Stack gap="md">
      <Group gap="sm">
        <OnlineStatusBadge status={tournament.status} />
        {tournament.description && <Text c="dimmed">{tournament.description}</Text>}
      </Group>
      <Figures
        items={[
          [
            'Бай-ин / RPS Пул',
            `${formatPrice(tournament)} / ${formatRps(findPointsPool(tournament, entries.length))}`,
            formatPrizes(tournament, entries.length),
          ],
          [
            'Игроки',
            `${left}/${entries.length}`,
            <Fragment key="players">
              из {formatNumber(max_players)}
              <Progress value={100 - (100 * left) / max_players} size="xs" color="gray" aria-hidden />
            </Fragment>,
          ],
          [
            'Уровень / Блайнды',
            `${formatNumber(small_blind)}/${formatNumber(big_blind)}`,
            `Ур. ${tournament.current_level ?? 1}${ante ? ` · анте ${formatNumber(ante)}` : ''}`,
          ],
          ['Средний стек', formatNumber(average), `${inBigBlinds(average, big_blind)} BB`],
        ]}
      />
      <Group gap="sm">
        {facts.map((fact) => (
          <Badge key={fact} variant="default" size="lg">
            {fact}
          </Badge>
        ))}
      </Group>
    </Stack>
  )
}

/*
 * Shows how the chips of a tournament are spread, beside a card of its main figures. Both cards
 * are worked out anew on each render from one list of entrants and from the tournament's own
 * fields; nothing is stored here. The order of that list matters, since places, chip leader and
 * short stack are read from positions in it and not from comparing chips.
 */
import { Badge, SimpleGrid, Text } from '@mantine/core'
import { sum } from '@/core/sum.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { FirstRows } from '@/ui/lists/FirstRows.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { poolOf } from '../../tournaments/prizes.ts'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { findAverage } from './live-data.ts'
import { useTournamentLiveData } from './use-tournament-live-data.ts'

/**
 * Passed to FirstRows as the number of rows to show. Places are numbered over the whole list
 * beforehand, so they don't depend on this cut.
 */
const SHOWN = 20

/** Who has how much of all chips. */
export function TournamentStats({ tournament }: { tournament: OnlineTournament }) {
  // Expected with the biggest stack first: index 0 becomes place 1, and nothing here sorts.
  const { entrants } = useTournamentLiveData(tournament)
  // The base for the percentages: 1500 of 60000 chips gives "2.5%". While the total is 0, the
  // division uses 1 instead, so rows show "0.0%" and not "NaN%".
  const total = sum(entrants.map(({ chips }) => chips))
  // Both are undefined for an empty list, which then shows "-". With a single entrant both are the
  // same player.
  const [leader, last] = [entrants[0], entrants.at(-1)]
  const isHandForHand = tournament.status === 'hand_for_hand'
  // A missing current_level is shown as level 1.
  const { current_level, small_blind, big_blind } = tournament
  return (
    <SimpleGrid minColWidth="20rem" autoFlow="auto-fit">
      <Card title="Распределение игроков">
        <FirstRows rows={entrants.map((player, index) => ({ ...player, place: index + 1 }))} shown={SHOWN}>
          {(rows) => (
            <RowList rows={rows}>
              {({ player_id, player_name, place, chips }) => (
                <Row
                  key={player_id}
                  leading={<PlaceBadge place={place} />}
                  title={player_name}
                  caption={`${((100 * chips) / (total || 1)).toFixed(1)}%`}
                  figure={formatNumber(chips)}
                />
              )}
            </RowList>
          )}
        </FirstRows>
      </Card>
      <Card title="Метрики турнира">
        <Facts
          items={[
            ['Всего фишек', formatNumber(total)],
            ['Средний стек', formatNumber(findAverage(entrants))],
            [
              'Чип-лидер',
              <Text key="leader" span inherit c="live">
                {leader?.player_name ?? '-'}
              </Text>,
            ],
            [
              'Шорт стек',
              <Text key="last" span inherit c="danger.3">
                {last?.player_name ?? '-'}
              </Text>,
            ],
            ['Призовой фонд', `${formatNumber(poolOf(tournament))} 💎`],
            ['Уровень', `${current_level ?? 1} (${formatNumber(small_blind)}/${formatNumber(big_blind)})`],
            [
              'H-f-H статус',
              <Badge key="status" color={isHandForHand ? 'warning' : 'gray'}>
                {isHandForHand ? 'Активен' : 'Неактивен'}
              </Badge>,
            ],
          ]}
        />
      </Card>
    </SimpleGrid>
  )
}

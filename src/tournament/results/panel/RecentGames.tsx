/*
 * Shows recent results as a table, one row per player and tournament. The columns are fixed
 * outside the component, and the same query object supplies both the rows and the state that the
 * table displays.
 */
import { Text } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatDate, formatRubles } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { type RecentResult, useRecentResults } from '../queries.ts'

/**
 * In a column, value gives the plain datum and cell, where there is one, what is drawn for it.
 * Keep both in step when a column changes.
 */
const COLUMNS: Column<RecentResult>[] = [
  { id: 'player', heading: 'Игрок', value: ({ player }) => player?.name ?? 'Игрок' },
  {
    id: 'tournament',
    heading: 'Турнир',
    value: ({ tournament }) => tournament?.name ?? 'Турнир',
    // A result whose tournament is missing gets the general word for a name and a fee of 0.
    cell: ({ tournament }) => (
      <div>
        {tournament?.name ?? 'Турнир'}
        <Text size="sm" c="dimmed">
          {formatRubles(tournament ? entryFee(tournament) : 0)}
        </Text>
      </div>
    ),
  },
  {
    id: 'place',
    heading: 'Место',
    isMark: true,
    value: ({ position }) => position,
    cell: ({ position }) => <PlaceBadge place={position} />,
  },
  {
    id: 'change',
    heading: 'Δ RPS',
    isFigure: true,
    isMain: true,
    value: ({ elo_change }) => elo_change,
    cell: ({ elo_change }) => <PointsChange points={elo_change} />,
  },
  {
    id: 'date',
    heading: 'Дата',
    // The raw timestamp stays the value; only the cell turns it into a readable date. It is the
    // time of the result's row, not the tournament's finish.
    value: ({ created_at }) => created_at,
    cell: ({ created_at }) => formatDate(created_at),
  },
]

export function RecentGames() {
  // Until the data arrives the rows are undefined, which the table can tell from an empty list.
  const results = useRecentResults()
  return (
    <>
      <SectionHeading title="Недавние игры" />
      <DataTable
        label="Недавние игры"
        rows={results.data}
        query={results}
        columns={COLUMNS}
        leading={({ player }) => <PlayerAvatar player={player} size={32} />}
        empty={<EmptyState title="Пока ничего не сыграно" />}
      />
    </>
  )
}

/*
 * Shows a tournament's stored results as a table and opens an explanation for the row that is
 * pressed. Each result is first joined with its player's bounties, so that the knockout column can
 * read them from the row itself. One of three column sets is then chosen by the props that were
 * passed. The dialog's state lives in `useDialog`, and `asListed` is given the current results
 * together with the subject that was opened.
 */
import { type ReactNode, useMemo } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { type Bounties, describeHunter, NO_BOUNTIES } from './bounties.ts'
import type { StoredResult } from './queries.ts'
import { ResultExplanation } from './ResultExplanation.tsx'

interface ResultsTableProps {
  results: StoredResult[]
  /** By player: shows whom each has taken out. */
  bounties?: ReadonlyMap<string, Bounties>
  /** Buttons at the end of each result, which correct it. */
  actions?: (result: StoredResult) => ReactNode
}

/**
 * A stored result with its player's bounties, which are filled in even when there are none.
 */
type Listed = StoredResult & { won: Bounties }

/**
 * Builds the shared columns, so that the sets differ in three headings only. Each `value` is the
 * bare figure, while `cell` is how it is drawn.
 */
const columnsWith = (before: string, after: string, change: string): Column<Listed>[] => [
  {
    id: 'place',
    heading: 'Место',
    isMark: true,
    value: ({ position }) => position,
    cell: ({ position }) => <PlaceBadge place={position} />,
  },
  { id: 'player', heading: 'Игрок', value: ({ player }) => player?.name ?? 'Игрок' },
  {
    id: 'before',
    heading: before,
    isFigure: true,
    value: ({ elo_before }) => elo_before,
    cell: ({ elo_before }) => formatNumber(elo_before),
  },
  {
    id: 'after',
    heading: after,
    isFigure: true,
    value: ({ elo_after }) => elo_after,
    cell: ({ elo_after }) => formatNumber(elo_after),
  },
  {
    id: 'change',
    heading: change,
    isFigure: true,
    isMain: true,
    value: ({ elo_change }) => elo_change,
    cell: ({ elo_change }) => <PointsChange points={elo_change} />,
  },
]

const COLUMNS = columnsWith('RPS до', 'RPS после', 'Δ RPS')
const CORRECTED = columnsWith('Рейтинг до', 'Рейтинг после', 'Изменение')

/**
 * The figure behind the cell is a sum: 2 `knockouts` and 1 `heads` give 3. The cell shows the
 * wording of `describeHunter` instead, or a dash when that is empty.
 */
const KNOCKOUTS: Column<Listed> = {
  id: 'knockouts',
  heading: '🥊 KO',
  value: ({ won }) => won.knockouts + won.heads,
  cell: ({ won }) => describeHunter(won) || '—',
  saysItself: true,
}

/**
 * Inserts the column at index 2, between the player and the rating before. `toSpliced` returns a
 * copy, so `COLUMNS` stays without it; a column added ahead of the player would shift this place.
 */
const WITH_KNOCKOUTS = COLUMNS.toSpliced(2, 0, KNOCKOUTS)

/** What a tournament has brought its players. Pressed, a result says where its points come from. */
export function ResultsTable({ results, bounties, actions }: ResultsTableProps) {
  const explanation = useDialog<StoredResult>()
  // `NO_BOUNTIES` stands in for players missing from the map, and for all of them when no map is
  // passed, so `won` can be read without a check. The rows keep their identity until `results` or
  // `bounties` change; a map built anew on each render would undo that.
  const rows = useMemo(
    () => results.map((result) => ({ ...result, won: bounties?.get(result.player_id) ?? NO_BOUNTIES })),
    [results, bounties],
  )
  // Bounties take precedence in the choice of columns: when both `bounties` and `actions` are
  // passed, the knockout set is used with its RPS headings, and the buttons still appear.
  return (
    <>
      <DataTable
        label="Результаты турнира"
        rows={rows}
        columns={bounties ? WITH_KNOCKOUTS : actions ? CORRECTED : COLUMNS}
        leading={({ player }) => <PlayerAvatar player={player} size={32} />}
        onOpen={explanation.open}
        actions={actions}
        hasLongActions={Boolean(actions)}
        empty={null}
      />
      <ResultExplanation
        result={asListed(results, explanation.subject)}
        opened={explanation.isOpen}
        onClose={explanation.close}
      />
    </>
  )
}

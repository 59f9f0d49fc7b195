/*
 * Lists the entries of one online tournament in a dialog, with status, chips, place and prize, and
 * lets an administrator knock out a player. Two queries under the same id feed it: the tournament
 * gives the title, the prizes and whether play is on, and the entries give the rows. Knocking out
 * is offered only when the tournament is in play and the entry itself is 'playing'. A tournament
 * that is null has been deleted, whereas undefined has not loaded yet.
 */
import { Badge } from '@mantine/core'
import { UserX } from 'lucide-react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { isInPlay } from '../../tournaments/online-entry.ts'
import { formatWon } from '../../tournaments/prizes.ts'
import {
  type OnlineEntry,
  type OnlineTournament,
  useOnlineEntries,
  useOnlineTournament,
} from '../../tournaments/queries.ts'
import { useElimination } from '../management/use-elimination.ts'
import classes from './TournamentDialogs.module.css'

type Told = [label: string, color: string]

/**
 * The Record type demands a label and a colour for each status, so a new status fails to compile
 * until it is added.
 */
const STATUSES: Record<OnlineEntry['status'], Told> = {
  registered: ['Записан', 'accent'],
  playing: ['Играет', 'live'],
  eliminated: ['Выбыл', 'gray'],
  cancelled: ['Отменил', 'gray'],
}

const WINNER: Told = ['Победитель', 'live']

/**
 * First place outweighs the stored status: an entry with finish_position 1 reads 'Победитель'
 * whether it is still 'playing' or not.
 */
const statusOf = ({ status, finish_position }: OnlineEntry) =>
  finish_position === 1 ? WINNER : STATUSES[status]

const COLUMNS: Column<OnlineEntry>[] = [
  { id: 'name', heading: 'Игрок', value: ({ player }) => player.name },
  {
    id: 'status',
    heading: 'Статус',
    // The plain label is the column's value, while the cell draws it as a badge; both come from
    // statusOf and so cannot disagree.
    value: (entry) => statusOf(entry)[0],
    cell: (entry) => {
      const [label, color] = statusOf(entry)
      return <Badge color={color}>{label}</Badge>
    },
  },
  {
    id: 'chips',
    heading: 'Фишки',
    // The value stays a number, so that 9000 and 10 000 compare by size and not as formatted text.
    value: ({ chips }) => chips,
    cell: ({ chips }) => formatNumber(chips),
    isFigure: true,
    isMain: true,
  },
  {
    id: 'place',
    heading: 'Место',
    value: ({ finish_position }) => finish_position,
    // A player who has no place yet gets a dash.
    cell: ({ finish_position }) => finish_position ?? '-',
    isFigure: true,
  },
]

/**
 * Built on each render because formatting a prize needs the tournament, which COLUMNS at module
 * level cannot know. While it is loading, or when formatWon gives nothing, the cell shows a dash.
 */
const prizeColumn = (tournament?: OnlineTournament | null): Column<OnlineEntry> => ({
  id: 'prize',
  heading: 'Приз',
  value: ({ prize_amount }) => prize_amount,
  cell: (entry) => (tournament && formatWon(tournament, entry)) || '—',
  isFigure: true,
})

/**
 * Entries without a place count as 0 and come first: places null, 3, 1 end up as null, 1, 3. It is
 * used with toSorted, which copies, so the array held by the query keeps its order. The table is
 * then told to order by chips, largest first.
 */
const byPlace = (one: OnlineEntry, other: OnlineEntry) =>
  (one.finish_position ?? 0) - (other.finish_position ?? 0)

interface TournamentEntriesDialogProps {
  /** Null while it is closed. */
  tournamentId: string | null
  onClose: () => void
}

/** Who plays in an online tournament, and who is out. */
export function TournamentEntriesDialog({ tournamentId, onClose }: TournamentEntriesDialogProps) {
  // The id goes through useLast while opened looks at the prop itself, so closing depends on the
  // prop alone.
  const id = useLast(tournamentId) ?? ''
  const tournament = useOnlineTournament(id)
  const entries = useOnlineEntries(id)
  // The writing is left to useElimination; only the wording is given here, with the place passed
  // in by the hook.
  const eliminate = useElimination(id, {
    out: (name, place) => `${name} выбыл на месте ${place}`,
    failed: 'Ошибка выбывания',
  })
  const { name, status } = tournament.data ?? {}
  // Undefined until the entries arrive. The dialog's text checks entries.data first, so the word
  // undefined never gets into it.
  const playing = entries.data?.filter((entry) => entry.status === 'playing').length
  return (
    <EditorDialog
      opened={tournamentId !== null}
      onClose={onClose}
      size="56rem"
      title={name ? `Участники: ${name}` : 'Участники'}
      text={name && entries.data && `${playing} активных / ${entries.data.length} всего`}
    >
      <div className={classes.content}>
        {tournament.data === null ? (
          <EmptyState title="Турнир удалён" text="Взносы вернулись участникам." />
        ) : (
          <DataTable
            label="Участники"
            rows={entries.data?.toSorted(byPlace)}
            query={entries}
            columns={[...COLUMNS, prizeColumn(tournament.data)]}
            order={{ by: 'chips', isDescending: true }}
            staysPut=""
            actions={
              status && isInPlay(status)
                ? (entry) =>
                    entry.status === 'playing' && (
                      <RowActions
                        of={entry.player.name}
                        actions={[{ label: 'Выбить', icon: UserX, run: () => eliminate(entry) }]}
                      />
                    )
                : undefined
            }
            empty={<EmptyState title="Пока никто не записан" text="Игроки записываются в лобби." />}
          />
        )}
      </div>
    </EditorDialog>
  )
}

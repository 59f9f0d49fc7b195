/*
 * Lists those still playing and those already out in two tabs that share one set of columns. Each
 * entry is first widened to a row with a rank and the text of its waiting orders, since the
 * columns see nothing but the row. Only those playing get actions: stack and move go up to the
 * parent by player id, while elimination is handled here.
 */
import { Text } from '@mantine/core'
import { ArrowRightLeft, Coins, UserX } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { OnlineEntry } from '../../tournaments/queries.ts'
import { describeOrder, type SeatOrder } from './seat-orders.ts'
import { useElimination } from './use-elimination.ts'

interface Ranked extends OnlineEntry {
  /**
   * The place by stack for those playing, the finishing position for those out, and null if none
   * is recorded.
   */
  rank: number | null
  /** What was asked for and waits. */
  waiting: string
}

const COLUMNS: Column<Ranked>[] = [
  { id: 'rank', heading: '№', cell: ({ rank }) => <PlaceBadge place={rank} />, isMark: true },
  {
    id: 'name',
    heading: 'Игрок',
    // An empty waiting text draws nothing, so the extra line appears only for players with an
    // order.
    cell: ({ player, waiting, status }) => (
      <>
        {player.name}
        {waiting && (
          <Text size="sm" fw={400} c="var(--warning)">
            после раздачи: {waiting}
          </Text>
        )}
        {status === 'eliminated' && (
          <Text size="sm" fw={400} c="dimmed">
            Выбыл
          </Text>
        )}
      </>
    ),
  },
  {
    id: 'seat',
    heading: 'Где сидит',
    // Seats are stored from 0 and shown from 1, so seat_number 4 reads as место 5. Without a table
    // the cell stays empty.
    cell: ({ table, seat_number }) => table && `${table.name}, место ${(seat_number ?? 0) + 1}`,
  },
  {
    id: 'chips',
    heading: 'Фишки',
    // Gives false for anybody no longer playing, which leaves the cell blank instead of showing a
    // number.
    cell: ({ chips, status }) => status === 'playing' && formatNumber(chips),
    isFigure: true,
    isMain: true,
  },
]

interface TournamentPlayersProps {
  tournamentId: string
  /** Highest stack first. */
  playing: OnlineEntry[]
  /**
   * May come in any order, as it is sorted by finishing position below.
   */
  out: OnlineEntry[]
  orders: SeatOrder[]
  onStack: (playerId: string) => void
  onMove: (playerId: string) => void
}

export function TournamentPlayers(props: TournamentPlayersProps) {
  const { tournamentId, playing, out, orders, onStack, onMove } = props
  // The returned function asks for confirmation itself, so pressing the action does not yet send
  // anything. Only the wording for an elimination that happens at once is given here.
  const eliminate = useElimination(tournamentId, {
    out: (name, place) => `${name} выбыл на ${place} месте`,
    failed: 'Ошибка выбывания игрока',
  })
  // Joins all orders of one player in the order they come. Adding 500 chips and then moving to
  // seat_number 3 of a table named A reads "стек +500 · A, место 4".
  const waitingFor = (playerId: string) =>
    orders
      .filter(({ player_id }) => player_id === playerId)
      .map(describeOrder)
      .join(' · ')
  // Leaving out hasActions gives the table no row actions at all, as for those who are out.
  const list = (label: string, rows: Ranked[], hasActions?: boolean) => (
    <DataTable
      label={label}
      rows={rows}
      columns={COLUMNS}
      searchedBy={({ player }) => [player.name]}
      staysPut=""
      actions={
        hasActions
          ? (entry) => (
              <RowActions
                of={entry.player.name}
                actions={[
                  { label: 'Изменить стек', icon: Coins, run: () => onStack(entry.player_id) },
                  { label: 'Переместить', icon: ArrowRightLeft, run: () => onMove(entry.player_id) },
                  { label: 'Выбить', icon: UserX, run: () => eliminate(entry) },
                ]}
              />
            )
          : undefined
      }
      empty={<EmptyState title="Никого" />}
    />
  )
  // The rank is simply the position plus one, so it is right only while playing arrives highest
  // stack first; equal stacks still get different ranks. Those out are copied by map before the
  // sort, which leaves the array in the props untouched. The best finish comes first, and a
  // missing position sorts as 0, ahead of it.
  return (
    <PanelTabs
      label="Игроки"
      tabs={[
        {
          id: 'playing',
          label: `Играют (${playing.length})`,
          content: list(
            'Играют',
            playing.map((entry, index) => ({
              ...entry,
              rank: index + 1,
              waiting: waitingFor(entry.player_id),
            })),
            true,
          ),
        },
        {
          id: 'out',
          label: `Выбыли (${out.length})`,
          content: list(
            'Выбыли',
            out
              .map((entry) => ({ ...entry, rank: entry.finish_position, waiting: '' }))
              .sort((one, other) => (one.rank ?? 0) - (other.rank ?? 0)),
          ),
        },
      ]}
    />
  )
}

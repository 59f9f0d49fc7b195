/*
 * Draws the table of online tournaments and the actions each row offers. The rows come from the
 * query passed in, and the three callbacks travel through TournamentList to each row, where they
 * are called with the tournament's id. The other actions come from useTournamentActs and change
 * the tournament itself, and which of them appear depends on its status.
 */
import { Text } from '@mantine/core'
import { Bot, FastForward, Layers, Pause, Play, Rocket, Square, Ticket, Trash2, Users } from 'lucide-react'
import { formatRps } from '@/tournament/record/money.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { StartDelay } from '../../tournaments/lobby/satellites/StartDelay.tsx'
import { OnlineStatusBadge } from '../../tournaments/OnlineStatusBadge.tsx'
import { isInPlay } from '../../tournaments/online-entry.ts'
import { findPointsPool, formatOtherPrizes } from '../../tournaments/prizes.ts'
import { useTournamentActs } from './actions.ts'
import type { HeldTournament, useHeldTournaments } from './queries.ts'

/**
 * These columns have a cell but no value, unlike those of the entries dialog, and the table is
 * given no order.
 */
const COLUMNS: Column<HeldTournament>[] = [
  {
    id: 'name',
    heading: 'Название',
    // The description and is_ending are taken off here, and the rest goes on to StartDelay as the
    // tournament. The warning about ending needs the status 'paused' as well as the flag.
    cell: ({ description, is_ending, ...tournament }) => (
      <div>
        {tournament.name}
        {is_ending && tournament.status === 'paused' && (
          <Text c="var(--warning)" size="sm" fw={400}>
            завершится после раздачи
          </Text>
        )}
        <StartDelay tournament={tournament} />
        {description && (
          <Text c="dimmed" size="sm" fw={400} lineClamp={2}>
            {description}
          </Text>
        )}
      </div>
    ),
  },
  {
    id: 'status',
    heading: 'Статус',
    cell: ({ status }) => <OnlineStatusBadge status={status} />,
    isMain: true,
  },
  {
    id: 'players',
    heading: 'Игроки',
    // Entries against seats: 12 entries with room for 90 read '12/90'.
    cell: ({ entry_count, max_players }) => `${entry_count}/${max_players}`,
    isFigure: true,
  },
  { id: 'buy_in', heading: 'Buy-in 💎', cell: ({ buy_in }) => formatNumber(buy_in), isFigure: true },
  {
    id: 'prize',
    heading: 'RPS приз',
    // Both lines are worked out from the number of entries so far, so the prizes shown can change
    // as players join.
    cell: (tournament) => (
      <div>
        {formatRps(findPointsPool(tournament, tournament.entry_count))}
        <Text c="dimmed" size="sm" fw={400}>
          {formatOtherPrizes(tournament, tournament.entry_count)}
        </Text>
      </div>
    ),
    isFigure: true,
  },
  { id: 'level', heading: 'Уровень', cell: ({ current_level }) => current_level || '-', isFigure: true },
  {
    id: 'blinds',
    heading: 'Блайнды',
    // Both blinds must be there and not 0; with only one of them the cell shows a dash and not
    // half a pair.
    cell: ({ small_blind, big_blind }) =>
      small_blind && big_blind ? `${formatNumber(small_blind)}/${formatNumber(big_blind)}` : '-',
    isFigure: true,
  },
]

interface TournamentListProps {
  /**
   * The whole query and not just its rows, because the table also gets it to show the state of
   * loading.
   */
  query: ReturnType<typeof useHeldTournaments>
  /** Which of them are listed. */
  staysPut: string
  onEntries: (id: string) => void
  onLevels: (id: string) => void
  onTest: (id: string) => void
}

/**
 * What remains after query and staysPut is the three callbacks. They are passed on as a group, so
 * a new one in the props reaches TournamentActions without a change here.
 */
export const TournamentList = ({ query, staysPut, ...dialogs }: TournamentListProps) => (
  <DataTable
    label="Список турниров"
    rows={query.data?.rows}
    query={query}
    columns={COLUMNS}
    staysPut={staysPut}
    actions={(tournament) => <TournamentActions tournament={tournament} {...dialogs} />}
    empty={<EmptyState title="Нет турниров" text="Создайте первый: игроки сразу увидят его в лобби." />}
  />
)

/**
 * Derived from the list's props, so the callbacks are declared in one place.
 */
interface TournamentActionsProps extends Omit<TournamentListProps, 'query' | 'staysPut'> {
  tournament: HeldTournament
}

/**
 * A component and not a plain function, because useTournamentActs is a hook and is called once per
 * row. Each row thus has acts bound to its own tournament.
 */
function TournamentActions({ tournament, onEntries, onLevels, onTest }: TournamentActionsProps) {
  const { id, name, status, started_at } = tournament
  const acts = useTournamentActs(tournament)
  const isPaused = status === 'paused'
  // A paused tournament is kept out here, so pausing and moving to the next level are never
  // offered beside resuming.
  const isRunning = isInPlay(status) && !isPaused
  // A condition that fails leaves false in the array in place of an action. Entries, structure and
  // test mode have no condition. With 'paused' the menu is resume, those three and end. Deleting
  // is offered during registration, or after a cancellation if started_at is not set, so a
  // tournament cancelled after its start has no such item. Each act asks isBusyWith under its own
  // name, so one that is running does not mark the others as busy.
  return (
    <RowActions
      of={name}
      actions={[
        status === 'registration' && {
          label: 'Запустить',
          icon: Rocket,
          run: acts.start,
          isBusy: acts.isBusyWith('start'),
        },
        isRunning && { label: 'Пауза', icon: Pause, run: acts.pause, isBusy: acts.isBusyWith('pause') },
        isRunning && {
          label: 'Следующий уровень',
          icon: FastForward,
          run: acts.advance,
          isBusy: acts.isBusyWith('advance'),
        },
        isPaused && { label: 'Продолжить', icon: Play, run: acts.resume, isBusy: acts.isBusyWith('resume') },
        { label: 'Участники', icon: Users, run: () => onEntries(id) },
        { label: 'Структура', icon: Layers, run: () => onLevels(id) },
        { label: 'Тестовый режим', icon: Bot, run: () => onTest(id) },
        status === 'completed' && {
          label: 'Выдать билеты победителям',
          icon: Ticket,
          run: acts.issueTickets,
          isBusy: acts.isBusyWith('issueTickets'),
        },
        (isRunning || isPaused) && {
          label: 'Завершить',
          icon: Square,
          run: acts.end,
          isBusy: acts.isBusyWith('end'),
        },
        (status === 'registration' || (status === 'cancelled' && !started_at)) && {
          label: 'Удалить',
          icon: Trash2,
          run: acts.remove,
          isBusy: acts.isBusyWith('remove'),
        },
      ]}
    />
  )
}

/*
 * Describes the buttons that filter a list of tournaments, each pairing a label and an icon with a
 * test on one tournament. The tests overlap, so a tournament may pass several: a finished one that
 * isn't archived passes 'all', 'completed' and 'archived'. Once archived, it passes 'archived'
 * alone, since the other tests begin by ruling archived ones out.
 */
import {
  Archive,
  CalendarClock,
  CircleCheck,
  LayoutGrid,
  type LucideIcon,
  Play,
  UserPlus,
} from 'lucide-react'
import { isPlayed } from './play-order.ts'
import { isFinished } from './statuses.ts'

interface Listed {
  status: string
  /**
   * Null counts as not archived: the tests read this field through `!` or `Boolean`, which treat
   * null like false.
   */
  is_archived: boolean | null
  is_forgotten: boolean
}

export type TournamentStatusFilter =
  'all' | 'scheduled' | 'registration' | 'running' | 'completed' | 'archived'

interface FilterButton {
  id: TournamentStatusFilter
  label: string
  icon: LucideIcon
  selects: (tournament: Listed) => boolean
}

/** The archive also lists finished tournaments that nobody has archived. */
export const TOURNAMENT_STATUS_FILTERS: readonly FilterButton[] = [
  { id: 'all', label: 'Все', icon: LayoutGrid, selects: (one) => !one.is_archived },
  {
    id: 'scheduled',
    label: 'Новые',
    icon: CalendarClock,
    selects: (one) => !one.is_archived && one.status === 'scheduled',
  },
  {
    id: 'registration',
    label: 'Регистрация',
    icon: UserPlus,
    selects: (one) => !one.is_archived && one.status === 'registration',
  },
  { id: 'running', label: 'Идёт', icon: Play, selects: (one) => !one.is_archived && isPlayed(one) },
  {
    id: 'completed',
    label: 'Завершённые',
    icon: CircleCheck,
    selects: (one) => !one.is_archived && isFinished(one.status),
  },
  {
    id: 'archived',
    label: 'Архив',
    icon: Archive,
    selects: (one) => Boolean(one.is_archived) || isFinished(one.status),
  },
]

import {
  Archive,
  CalendarClock,
  CircleCheck,
  LayoutGrid,
  type LucideIcon,
  Play,
  UserPlus,
} from 'lucide-react'
import { isFinished, isLive } from './statuses.ts'

interface Listed {
  status: string
  is_archived: boolean | null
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
  { id: 'running', label: 'Идёт', icon: Play, selects: (one) => !one.is_archived && isLive(one.status) },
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

import { CalendarDays, LayoutList, Trophy } from 'lucide-react'
import type { TabEntry } from '@/core/panel/tabs.ts'

type View = 'schedule' | 'results' | 'calendar'

export const VIEWS: TabEntry<View>[] = [
  { id: 'schedule', label: 'Расписание', icon: LayoutList },
  { id: 'results', label: 'Результаты', icon: Trophy },
  { id: 'calendar', label: 'Календарь', icon: CalendarDays },
]

/** What stays as it is when another view is opened. */
export const SHARED_BY_VIEWS = ['mine', 'format', 'club', 'q', 'sort', 'month', 'day']

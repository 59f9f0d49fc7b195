import { BookOpen, CalendarDays, CircleHelp, type LucideIcon, Medal, TrendingUp, Trophy } from 'lucide-react'
import { counted, PLAYERS } from '@/ui/format.ts'
import type { ClubAppTab } from '../tabs.ts'

interface Tile {
  label: string
  /** What stands below it. */
  line: (counts: { tournaments: number; players: number }) => string
  tab: ClubAppTab
  icon: LucideIcon
}

const ACTIVE = ['активный', 'активных', 'активных'] as const

/** The ways from the home page. */
export const CLUB_HOME_TILES: readonly Tile[] = [
  {
    label: 'Турниры',
    line: ({ tournaments }) => counted(tournaments, ACTIVE),
    tab: 'tournaments',
    icon: CalendarDays,
  },
  { label: 'Результаты', line: () => 'Все итоги', tab: 'results', icon: Trophy },
  { label: 'Рейтинг', line: ({ players }) => counted(players, PLAYERS), tab: 'rating', icon: TrendingUp },
  { label: 'Ранги', line: () => 'Иерархия', tab: 'rating', icon: Medal },
  { label: 'FAQ', line: () => 'Вопросы', tab: 'about', icon: CircleHelp },
  { label: 'О клубе', line: () => 'Подробнее', tab: 'about', icon: BookOpen },
]

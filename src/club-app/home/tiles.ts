import { BookOpen, CalendarDays, CircleHelp, type LucideIcon, Medal, TrendingUp, Trophy } from 'lucide-react'
import { counted, PLAYERS } from '@/ui/format.ts'
import type { ClubAppTab } from '../tabs.ts'

export interface Tile {
  label: string
  /** What stands below it. */
  line: (counts: { tournaments: number; players: number }) => string
  tab: ClubAppTab
  icon: LucideIcon
}

const ACTIVE = ['активный', 'активных', 'активных'] as const

const TOURNAMENTS: Tile = {
  label: 'Турниры',
  line: ({ tournaments }) => counted(tournaments, ACTIVE),
  tab: 'tournaments',
  icon: CalendarDays,
}
const RATING: Tile = {
  label: 'Рейтинг',
  line: ({ players }) => counted(players, PLAYERS),
  tab: 'rating',
  icon: TrendingUp,
}

/** The ways from a club's home page. */
export const CLUB_HOME_TILES: readonly Tile[] = [
  TOURNAMENTS,
  { label: 'Результаты', line: () => 'Все итоги', tab: 'results', icon: Trophy },
  RATING,
  { label: 'Ранги', line: () => 'Иерархия', tab: 'rating', icon: Medal },
  { label: 'FAQ', line: () => 'Вопросы', tab: 'about', icon: CircleHelp },
  { label: 'О клубе', line: () => 'Подробнее', tab: 'about', icon: BookOpen },
]

/** The same where one app shows all clubs. */
export const ALL_CLUBS_TILES: readonly Tile[] = [
  TOURNAMENTS,
  RATING,
  { label: 'Поддержка', line: () => 'FAQ', tab: 'qa', icon: CircleHelp },
  { label: 'О клубе', line: () => 'Подробнее', tab: 'about', icon: BookOpen },
]

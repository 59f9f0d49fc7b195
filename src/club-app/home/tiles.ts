/*
 * Defines the tile lists of the start pages and how their second line is worded. A line is either
 * fixed text or a function of the counts, which HomeTiles calls while rendering, so the lists can
 * be constants although the numbers arrive later. The tournaments and rating tiles are declared
 * once and stand in all three lists, so a change to either reaches every list.
 */
import {
  BookOpen,
  CalendarDays,
  ChartNoAxesCombined,
  CircleHelp,
  type LucideIcon,
  Medal,
  Spade,
  TrendingUp,
  Trophy,
  User,
} from 'lucide-react'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import type { ClubAppTab } from '../scope.ts'

/** Undefined while they are being read. */
export interface Counts {
  tournaments: number | undefined
  /**
   * The start pages fill this from the board's `ranked`, not from the few leaders they have read.
   */
  players: number | undefined
}

/**
 * The label must be unique within a list, because HomeTiles uses it as the key. Tab and part
 * together make the target: the FAQ tile on a club's page opens `about` at `qa`, its neighbour
 * opens `about` with no part.
 */
export interface Tile {
  label: string
  /** What stands below it. */
  line: string | ((counts: Counts) => string)
  tab: ClubAppTab
  /** Which part of the tab to show. */
  part?: string
  icon: LucideIcon
}

/**
 * Forms for one, few and many; the last two coincide, so 2 and 5 take the same word.
 */
const ACTIVE = ['активный', 'активных', 'активных'] as const

/**
 * Only undefined becomes a dash. Zero is a known count and is worded like any other number, which
 * a plain truthiness test would break.
 */
const told = (count: number | undefined, forms: Parameters<typeof counted>[1]) =>
  count === undefined ? '—' : counted(count, forms)

const TOURNAMENTS: Tile = {
  label: 'Турниры',
  line: ({ tournaments }) => told(tournaments, ACTIVE),
  tab: 'tournaments',
  icon: CalendarDays,
}
const RATING: Tile = {
  label: 'Рейтинг',
  line: ({ players }) => told(players, PLAYERS),
  tab: 'rating',
  icon: TrendingUp,
}

/** The ways from a club's home page. */
export const CLUB_HOME_TILES: readonly Tile[] = [
  TOURNAMENTS,
  { label: 'Результаты', line: 'Все итоги', tab: 'results', icon: Trophy },
  RATING,
  { label: 'Ранги', line: 'Иерархия', tab: 'rating', icon: Medal },
  { label: 'FAQ', line: 'Вопросы', tab: 'about', part: 'qa', icon: CircleHelp },
  { label: 'О клубе', line: 'Подробнее', tab: 'about', icon: BookOpen },
]

/** The same at a desk. */
export const CLUB_HOME_QUICK_TILES: readonly Tile[] = [
  TOURNAMENTS,
  { label: 'Результаты', line: 'Все турниры', tab: 'results', icon: Trophy },
  RATING,
  { label: 'Профиль', line: 'Моя статистика', tab: 'profile', icon: User },
  { label: 'Аналитика', line: 'График ELO', tab: 'profile', icon: ChartNoAxesCombined },
  { label: 'О клубе', line: 'Правила, FAQ', tab: 'about', icon: BookOpen },
]

/** The same where one app shows all clubs. */
export const ALL_CLUBS_TILES: readonly Tile[] = [
  TOURNAMENTS,
  { label: 'Играть', line: 'Сателлиты', tab: 'poker', icon: Spade },
  RATING,
  { label: 'Поддержка', line: 'FAQ', tab: 'qa', icon: CircleHelp },
  { label: 'О клубе', line: 'Подробнее', tab: 'about', icon: BookOpen },
]

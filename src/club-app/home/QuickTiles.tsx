/*
 * Draws a fixed set of navigation tiles for a club's home page. QuickTiles takes the counts and
 * the click handler as one flat set of props, gathers everything except onOpen back into a counts
 * object, and passes that to each tile's detail function. A click reports just the tab, leaving
 * the switch itself to the caller.
 */
import { UnstyledButton } from '@mantine/core'
import {
  CalendarDays,
  ChartNoAxesCombined,
  Info,
  type LucideIcon,
  TrendingUp,
  Trophy,
  User,
} from 'lucide-react'
import { counted, formatNumber, PLAYERS } from '@/ui/format.ts'
import type { ClubAppTab } from '../tabs.ts'
import classes from './QuickTiles.module.css'

/**
 * Both numbers are required, so the caller must have them before it renders the tiles.
 */
interface Counts {
  tournaments: number
  players: number
}

interface QuickTile {
  label: string
  /**
   * A function even where the wording is fixed, so that rendering can call it without checking its
   * type; such tiles ignore the counts.
   */
  detail: (counts: Counts) => string
  tab: ClubAppTab
  icon: LucideIcon
}

/**
 * Labels are the React keys and must stay unique. Tabs may repeat: the profile and analytics tiles
 * both open `profile`.
 */
const CLUB_HOME_QUICK_TILES: QuickTile[] = [
  {
    label: 'Турниры',
    detail: ({ tournaments }) => `${formatNumber(tournaments)} активных`,
    tab: 'tournaments',
    icon: CalendarDays,
  },
  { label: 'Результаты', detail: () => 'Все турниры', tab: 'results', icon: Trophy },
  {
    label: 'Рейтинг',
    detail: ({ players }) => counted(players, PLAYERS),
    tab: 'rating',
    icon: TrendingUp,
  },
  { label: 'Профиль', detail: () => 'Моя статистика', tab: 'profile', icon: User },
  { label: 'Аналитика', detail: () => 'График ELO', tab: 'profile', icon: ChartNoAxesCombined },
  { label: 'О клубе', detail: () => 'Правила, FAQ', tab: 'about', icon: Info },
]

/** The ways into the club's other tabs, with what waits there. */
export const QuickTiles = ({ onOpen, ...counts }: Counts & { onOpen: (tab: ClubAppTab) => void }) => (
  <nav className={classes.tiles} aria-label="Разделы клуба">
    {CLUB_HOME_QUICK_TILES.map(({ label, detail, tab, icon: Icon }) => (
      <UnstyledButton key={label} className={classes.tile} onClick={() => onOpen(tab)}>
        <Icon size={22} aria-hidden />
        <b>{label}</b>
        <small>{detail(counts)}</small>
      </UnstyledButton>
    ))}
  </nav>
)

/*
 * Describes the director's panel as data: each tab entry joins an id to a label, an icon, a screen
 * and, for nearly all of them, a section. The screens' modules are imported in callbacks handed to
 * `lazyScreen`, not at the top of this module. `DirectorPanel` types what the page shares with its
 * tabs, and two further lists of ids set which tabs the strip and the phone's menu offer, and in
 * what order. Voice commands name their target tab by the same ids.
 */
import {
  Armchair,
  ChartNoAxesCombined,
  Home,
  Layers,
  ListOrdered,
  Mic,
  RefreshCw,
  SlidersHorizontal,
  Spade,
  TrendingUp,
  Trophy,
  Volume2,
} from 'lucide-react'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { PanelTab, TabEntry } from '@/core/panel/tabs.ts'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import type { RunningClock } from '../clock/engine/tournament-clock.ts'
import type { Tournament } from '../record/queries.ts'
import type { DirectedTournament } from './queries.ts'

/**
 * The compiler checks that an id used below belongs to this union, but not that each id has an
 * entry or a place in a list. A new tab needs those added by hand.
 */
export type DirectorTab =
  | 'overview'
  | 'tournaments'
  | 'control'
  | 'players'
  | 'voice'
  | 'ratings'
  | 'results'
  | 'analysis'
  | 'sync'
  | 'rating-settings'
  | 'online-poker'
  | 'sounds'

/** What the director page knows. */
export interface DirectorPanel {
  tournaments: DirectedTournament[]
  selectedTournament: Tournament | undefined
  /**
   * An id picks a tournament and null lifts the choice; in `useSelectedTournament` null also
   * forgets the choice kept for this window.
   */
  selectTournament: (id: string | null) => void
  /** Null until it is open. */
  clock: RunningClock | null
  openTab: OpenTab<TabEntry<DirectorTab>>
}

/**
 * Entries of one section share its constant, so the wording cannot drift apart between them.
 * `rating-settings` names no section.
 */
const MANAGEMENT = 'Управление турнирами'
const ONLINE_POKER = 'Онлайн-покер'
const RESULTS = 'Анализ и результаты'

/**
 * The strip does not follow this order but its own list: `online-poker` comes sixth here and last
 * there.
 */
export const VOVIVUDU_TABS: PanelTab<DirectorTab, DirectorPanel>[] = [
  {
    id: 'overview',
    label: 'Обзор',
    section: MANAGEMENT,
    icon: Home,
    Screen: lazyScreen(() => import('./OverviewTab.tsx')),
  },
  {
    id: 'tournaments',
    label: 'Турниры',
    section: MANAGEMENT,
    icon: Trophy,
    Screen: lazyScreen(() => import('./TournamentsTab.tsx')),
  },
  {
    id: 'control',
    label: 'Управление',
    section: MANAGEMENT,
    icon: Layers,
    Screen: lazyScreen(() => import('./ControlTab.tsx')),
  },
  {
    id: 'players',
    label: 'Игроки',
    section: MANAGEMENT,
    icon: Armchair,
    keepsDetails: ['part'],
    Screen: lazyScreen(() => import('./PlayersTab.tsx')),
  },
  {
    id: 'voice',
    label: 'Голос',
    title: 'Голосовое управление',
    section: MANAGEMENT,
    icon: Mic,
    Screen: lazyScreen(() => import('./VoiceTab.tsx')),
  },
  {
    id: 'online-poker',
    label: 'Онлайн',
    title: 'Управление',
    section: ONLINE_POKER,
    icon: Spade,
    Screen: lazyScreen(() => import('@/poker/admin/PokerAdminPanel.tsx')),
  },
  {
    id: 'sounds',
    label: 'Звуки',
    section: ONLINE_POKER,
    icon: Volume2,
    Screen: lazyScreen(() => import('./SoundsTab.tsx')),
  },
  {
    id: 'ratings',
    label: 'Рейтинги',
    section: RESULTS,
    icon: TrendingUp,
    Screen: lazyScreen(() => import('./RatingsTab.tsx')),
  },
  {
    id: 'results',
    label: 'Результаты',
    section: RESULTS,
    icon: ListOrdered,
    Screen: lazyScreen(() => import('./ResultsTab.tsx')),
  },
  {
    id: 'analysis',
    label: 'Анализ',
    title: 'Анализ турнира',
    section: RESULTS,
    icon: ChartNoAxesCombined,
    Screen: lazyScreen(() => import('./AnalysisTab.tsx')),
  },
  {
    id: 'sync',
    label: 'Синхронизация',
    section: RESULTS,
    icon: RefreshCw,
    Screen: lazyScreen(() => import('./PublicationTab.tsx')),
  },
  {
    id: 'rating-settings',
    label: 'RPS',
    icon: SlidersHorizontal,
    Screen: lazyScreen(() => import('./RatingSettingsTab.tsx')),
  },
]

/** In this order above the content. */
export const VOVIVUDU_STRIP: DirectorTab[] = [
  'overview',
  'tournaments',
  'control',
  'players',
  'voice',
  'ratings',
  'results',
  'sync',
  'analysis',
  'rating-settings',
  'online-poker',
]

/** What the phone's «Ещё» opens. */
export const VOVIVUDU_MORE_TABS: DirectorTab[] = [
  'ratings',
  'results',
  'voice',
  'analysis',
  'sync',
  'rating-settings',
  'online-poker',
  'sounds',
]

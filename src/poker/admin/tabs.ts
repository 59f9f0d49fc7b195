/*
 * Lists the tabs of the poker console as data: an id, a label, a section, an icon and the screen
 * to show. Each screen is wrapped in React's lazy, so its code is fetched when it is first
 * rendered and not together with this list. The imported modules must have a default export, as
 * lazy takes the component from there. The lazy calls stand at module level so that each makes one
 * lasting component; made anew during a render, it would lose the screen's state.
 */
import {
  Activity,
  Ban,
  Bot,
  ChartNoAxesColumn,
  Coins,
  Cpu,
  Download,
  Gem,
  History,
  LayoutGrid,
  Radio,
  Ruler,
  Server,
  SlidersHorizontal,
  Trophy,
  Tv,
  Webhook,
  Wrench,
} from 'lucide-react'
import { lazy } from 'react'
import type { PanelTab } from '@/core/panel/tabs.ts'

/**
 * The ids a tab may have. A misspelt id in POKER_TABS fails to compile, but an id that stands here
 * without an entry in the list does not, so both have to be changed together. An id need not
 * resemble the path of its screen: 'manipulation' loads from the management folder, and
 * 'calibration' from outside the admin folder.
 */
type PokerTab =
  | 'monitor'
  | 'realtime'
  | 'credits'
  | 'diamonds'
  | 'export'
  | 'tables'
  | 'history'
  | 'tournaments'
  | 'bots'
  | 'calibration'
  | 'manipulation'
  | 'advanced'
  | 'bans'
  | 'analytics'
  | 'engine'
  | 'server'
  | 'integrations'
  | 'tools'

/**
 * Section names are plain text repeated on each tab, so these constants keep the spelling the same
 * throughout a section. Tabs of one section stand next to each other in the list, and a new tab
 * belongs among its neighbours: another one for FINANCES goes between 'credits' and 'tables'.
 */
const DASHBOARD = 'Дашборд'
const FINANCES = 'Финансы'
const GAME = 'Игра'
const ADMINISTRATION = 'Администрирование'
const INFRASTRUCTURE = 'Инфраструктура'

/** The console of online poker, in the order of its strip. */
export const POKER_TABS: PanelTab<PokerTab>[] = [
  {
    id: 'monitor',
    label: 'Мониторинг',
    section: DASHBOARD,
    icon: Activity,
    Screen: lazy(() => import('./monitoring/overview/PokerMonitor.tsx')),
  },
  {
    id: 'realtime',
    label: 'Live',
    section: DASHBOARD,
    icon: Radio,
    Screen: lazy(() => import('./monitoring/events/LivePokerMonitorTab.tsx')),
  },
  {
    id: 'credits',
    label: 'Кредиты',
    section: FINANCES,
    icon: Coins,
    Screen: lazy(() => import('./credits/CreditsTab.tsx')),
  },
  {
    id: 'diamonds',
    label: 'Алмазы',
    section: FINANCES,
    icon: Gem,
    Screen: lazy(() => import('./diamonds/DiamondManagement.tsx')),
  },
  {
    id: 'export',
    label: 'Экспорт',
    section: FINANCES,
    icon: Download,
    Screen: lazy(() => import('./export/PokerExport.tsx')),
  },
  {
    id: 'tables',
    label: 'Столы',
    section: GAME,
    icon: LayoutGrid,
    Screen: lazy(() => import('./tables/TablesTab.tsx')),
  },
  {
    id: 'history',
    label: 'История',
    section: GAME,
    icon: History,
    Screen: lazy(() => import('./history/HistoryTab.tsx')),
  },
  {
    id: 'tournaments',
    label: 'Турниры',
    section: GAME,
    icon: Trophy,
    Screen: lazy(() => import('./tournaments/OnlineTournamentsAdmin.tsx')),
  },
  {
    id: 'bots',
    label: 'Боты',
    section: GAME,
    icon: Bot,
    Screen: lazy(() => import('./bots/BotsTab.tsx')),
  },
  {
    id: 'calibration',
    label: 'Калибровка',
    section: GAME,
    icon: Ruler,
    Screen: lazy(() => import('../table-kit/calibration/SeatCalibrationPanel.tsx')),
  },
  {
    id: 'manipulation',
    label: 'Управление',
    section: ADMINISTRATION,
    icon: SlidersHorizontal,
    Screen: lazy(() => import('./management/OnlineTournamentManagerTab.tsx')),
  },
  {
    id: 'advanced',
    label: 'TV / ICM',
    section: ADMINISTRATION,
    icon: Tv,
    Screen: lazy(() => import('./live-tools/TournamentToolsTab.tsx')),
  },
  {
    id: 'bans',
    label: 'Баны',
    section: ADMINISTRATION,
    icon: Ban,
    Screen: lazy(() => import('./bans/PlayerBanList.tsx')),
  },
  {
    id: 'analytics',
    label: 'Аналитика',
    section: ADMINISTRATION,
    icon: ChartNoAxesColumn,
    Screen: lazy(() => import('./analytics/PlayerAnalyticsTab.tsx')),
  },
  {
    id: 'engine',
    label: 'Движок',
    section: INFRASTRUCTURE,
    icon: Cpu,
    Screen: lazy(() => import('./monitoring/stored/PokerEngineMonitorTab.tsx')),
  },
  {
    id: 'server',
    label: 'VPS',
    section: INFRASTRUCTURE,
    icon: Server,
    Screen: lazy(() => import('./monitoring/server/VpsEngineHealth.tsx')),
  },
  {
    id: 'integrations',
    label: 'API',
    section: INFRASTRUCTURE,
    icon: Webhook,
    Screen: lazy(() => import('./api/ApiAccessTab.tsx')),
  },
  {
    id: 'tools',
    label: 'Прочее',
    section: INFRASTRUCTURE,
    icon: Wrench,
    Screen: lazy(() => import('./tools/ToolsTab.tsx')),
  },
]

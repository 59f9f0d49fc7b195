import { Activity, Ban, Cpu, Ruler, SlidersHorizontal, Trophy, Tv } from 'lucide-react'
import { lazy } from 'react'
import type { PanelTab } from '@/core/panel/tabs.ts'

export type PokerTab =
  'monitor' | 'tournaments' | 'calibration' | 'manipulation' | 'advanced' | 'bans' | 'engine'

const DASHBOARD = 'Дашборд'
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
    Screen: lazy(() => import('./monitor/PokerMonitor.tsx')),
  },
  {
    id: 'tournaments',
    label: 'Турниры',
    section: GAME,
    icon: Trophy,
    Screen: lazy(() => import('./tournaments/OnlineTournamentsAdmin.tsx')),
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
    id: 'engine',
    label: 'Движок',
    section: INFRASTRUCTURE,
    icon: Cpu,
    Screen: lazy(() => import('./engine/PokerEngineMonitorTab.tsx')),
  },
]

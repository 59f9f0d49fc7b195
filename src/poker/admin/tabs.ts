import { Ruler } from 'lucide-react'
import { lazy } from 'react'
import type { PanelTab } from '@/core/panel/tabs.ts'

export type PokerTab = 'calibration'

const GAME = 'Игра'

/** The console of online poker, in the order of its strip. */
export const POKER_TABS: PanelTab<PokerTab>[] = [
  {
    id: 'calibration',
    label: 'Калибровка',
    section: GAME,
    icon: Ruler,
    Screen: lazy(() => import('../table-kit/calibration/SeatCalibrationPanel.tsx')),
  },
]

/*
 * Puts together the tabs of the mini app for all clubs from those of a club's app and three of its
 * own. The shared ones are picked in two goes so that online poker stands between them. The
 * screens added here are loaded lazily.
 */
import { CircleHelp, Info, Spade } from 'lucide-react'
import { lazy } from 'react'
import type { ClubAppScope, ClubAppTab } from '@/club-app/scope.ts'
import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { type PanelTab, pickTabs } from '@/core/panel/tabs.ts'

/**
 * Five of the seven tabs; 'about' and 'qa' are not in the bar.
 */
export const TELEGRAM_TAB_BAR: ClubAppTab[] = ['home', 'tournaments', 'poker', 'rating', 'profile']

/** The mini app for all clubs: the screens of a club's app, and what is worth knowing everywhere. */
export const TELEGRAM_TABS: PanelTab<ClubAppTab, ClubAppScope>[] = [
  ...pickTabs(CLUB_APP_TABS, ['home', 'tournaments']),
  {
    id: 'poker',
    label: 'Online',
    icon: Spade,
    isLive: true,
    Screen: lazy(() => import('@/poker/tournaments/lobby/OnlinePoker.tsx')),
  },
  ...pickTabs(CLUB_APP_TABS, ['rating', 'profile']),
  {
    id: 'about',
    label: 'О клубе',
    icon: Info,
    keepsDetails: ['photo', 'rule'],
    Screen: lazy(() => import('./about/MiniAppAboutTab.tsx')),
  },
  { id: 'qa', label: 'Q&A', icon: CircleHelp, Screen: lazy(() => import('./about/MiniAppQaTab.tsx')) },
]

import { LayoutTemplate } from 'lucide-react'
import { lazy } from 'react'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { PanelTab, TabEntry } from '@/core/panel/tabs.ts'
import type { Club } from './club-context.tsx'
import type { Tournament } from './queries.ts'

export type ClubAdminTab = 'templates'

/** What the club's panel knows; every tab gets it. The role and the club's record also come from `useOpenClub`. */
export interface ClubPanel {
  club: Club
  clanId: string
  /** The newest first. */
  tournaments: Tournament[]
  /** The one that runs, otherwise the newest. */
  selectedTournament: Tournament | undefined
  openTab: OpenTab<TabEntry<ClubAdminTab>>
}

const TOOLS = 'Инструменты'

/** In the order of the navigation: «Основное», «Инструменты», «Управление». `role` is the least that sees a tab. */
export const CLUB_ADMIN_TABS: PanelTab<ClubAdminTab, ClubPanel>[] = [
  {
    id: 'templates',
    label: 'Шаблоны',
    section: TOOLS,
    icon: LayoutTemplate,
    Screen: lazy(() => import('./TemplatesTab.tsx')),
  },
]

import type { LucideIcon } from 'lucide-react'
import type { OpenTab } from './open-tab.ts'
import type { TabEntry } from './tabs.ts'

/** What the sidebar, the strip and the phone's bar are drawn from. */
export interface PanelNavigation<Id extends string> {
  /** Those that this person sees. */
  tabs: readonly TabEntry<Id>[]
  openTab: OpenTab<TabEntry<Id>>
  /** How many wait behind a tab. */
  waiting?: Record<string, number | undefined>
  /** Names the navigation for those who can't see it. */
  label: string
}

/** A way out of the panel, shown to those for whom it opens, or something done to all of it. */
export interface PanelAction {
  label: string
  icon: LucideIcon
  to?: string
  onClick?: () => void
  isDanger?: boolean
}

import type { LucideIcon } from 'lucide-react'
import type { ComponentType } from 'react'
import { hasClubRole, type StaffRole } from '../session/club-role.ts'

/** A tab as the navigation shows it. */
export interface TabEntry<Id extends string = string> {
  id: Id
  /** Above the content and on phones. */
  label: string
  /** In the sidebar, where there is room for more. */
  title?: string
  /** The sidebar's heading above it; without one the sidebar leaves the tab out. */
  section?: string
  icon: LucideIcon
  /** Something is always going on there: the phone's bar points it out. */
  isLive?: boolean
  /** The least role in the club that sees it. Without one: whoever may open the panel. */
  role?: StaffRole
  /** Opened again, it has these details as they were when it was left. */
  keepsDetails?: readonly string[]
}

/** One row says everything about a tab. `Data` is what the panel knows; a screen takes of it what it needs. */
export interface PanelTab<Id extends string = string, Data extends object = object> extends TabEntry<Id> {
  /** Made with `lazyScreen`, so that its code is fetched when the tab is first opened. */
  Screen: ComponentType<Data> & { fetch?(): Promise<void> }
  /** Settings and texts: a page of forms, all equally wide, with cards side by side where there is room. */
  hasForms?: boolean
}

/** The code of the tab that the address names, as long as nothing of the panel is drawn yet. */
export function fetchTab<Data extends object>(tabs: readonly PanelTab<string, Data>[], name = 'tab') {
  const named = new URLSearchParams(location.search).get(name)
  return (tabs.find(({ id }) => id === named) ?? tabs[0])?.Screen.fetch?.()
}

/** The tabs that somebody with this role in the club sees. */
export const tabsForRole = <Tab extends TabEntry>(tabs: readonly Tab[], role: string | null | undefined) =>
  tabs.filter((tab) => !tab.role || hasClubRole(role, tab.role))

/** The named tabs, in that order, as far as this person sees them. */
export const pickTabs = <Tab extends TabEntry>(tabs: readonly Tab[], ids: readonly Tab['id'][]) =>
  ids.flatMap((id) => tabs.find((tab) => tab.id === id) ?? [])

/** Tabs under their headings, in the order of the table. */
export function groupBySection<Tab extends TabEntry>(tabs: readonly Tab[]) {
  const sections = new Map<string, Tab[]>()
  for (const tab of tabs) {
    if (tab.section) sections.set(tab.section, [...(sections.get(tab.section) ?? []), tab])
  }
  return [...sections].map(([section, tabs]) => ({ section, tabs }))
}

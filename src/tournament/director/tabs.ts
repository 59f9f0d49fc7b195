import { Armchair, Home, Layers, type LucideIcon, Mic, Trophy } from 'lucide-react'

export type DirectorTab = 'overview' | 'tournaments' | 'control' | 'players' | 'voice'

interface TabEntry {
  id: DirectorTab
  /** In the strip above the content and in the phone's bar. */
  label: string
  /** In the sidebar, where there is room for more. */
  title?: string
  section: string
  icon: LucideIcon
  /** In the phone's bar, which has room for four. */
  isPrimary: boolean
}

/** One list for the tab strip, the sidebar and the phone's navigation. */
export const VOVIVUDU_TABS: TabEntry[] = [
  { id: 'overview', label: 'Обзор', section: 'Управление турнирами', icon: Home, isPrimary: true },
  { id: 'tournaments', label: 'Турниры', section: 'Управление турнирами', icon: Trophy, isPrimary: true },
  { id: 'control', label: 'Управление', section: 'Управление турнирами', icon: Layers, isPrimary: true },
  { id: 'players', label: 'Игроки', section: 'Управление турнирами', icon: Armchair, isPrimary: true },
  {
    id: 'voice',
    label: 'Голос',
    title: 'Голосовое управление',
    section: 'Управление турнирами',
    icon: Mic,
    isPrimary: false,
  },
]

export const VOVIVUDU_NAV_SECTIONS = [...new Set(VOVIVUDU_TABS.map(({ section }) => section))].map(
  (label) => ({ label, items: VOVIVUDU_TABS.filter(({ section }) => section === label) }),
)

export const VOVIVUDU_MOBILE_TABS = VOVIVUDU_TABS.filter(({ isPrimary }) => isPrimary)

/** Those wait in the sheet that the phone's bar opens. */
export const VOVIVUDU_MORE_TABS = VOVIVUDU_TABS.filter(({ isPrimary }) => !isPrimary)

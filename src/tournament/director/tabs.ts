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
  /** The phone's bar has room for four; the rest waits in its sheet. */
  isPrimary: boolean
}

/** One list for the tab strip, the sidebar and the phone's navigation. */
export const DIRECTOR_TABS: TabEntry[] = [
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

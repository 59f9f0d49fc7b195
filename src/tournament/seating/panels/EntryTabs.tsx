import type { ReactNode } from 'react'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** One row says everything about a part of a panel. */
export interface EntryTab {
  id: string
  label: string
  /** The list whose length stands behind the label. */
  counts?: 'registered' | 'playing' | 'eliminated'
  /** What is typed there stays while another part is open. */
  keepsInput?: boolean
  show: (panel: EntryPanel) => ReactNode
}

interface EntryTabsProps {
  panel: EntryPanel
  tabs: readonly EntryTab[]
  /** The open part, where something else knows it too. */
  part?: string
  onPartChange?: (part: string) => void
}

/** The parts of a panel that manages a tournament's entries. */
export const EntryTabs = ({ panel, tabs, part, onPartChange }: EntryTabsProps) => (
  <>
    <PanelTabs
      tabs={tabs.map(({ id, label, counts, keepsInput, show }) => ({
        id,
        label: counts ? `${label} (${panel.lists[counts].length})` : label,
        waiting: counts === 'playing' ? panel.lists.requesting.length : undefined,
        keepsInput,
        content: show(panel),
      }))}
      label="Игроки турнира"
      value={part}
      onChange={onPartChange}
    />
    {panel.dialog}
  </>
)

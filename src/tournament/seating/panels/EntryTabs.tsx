import type { ReactNode } from 'react'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { useLostPrizes } from '../ending/lost-prizes.ts'
import { Requests } from '../Requests.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** One row says everything about a part of a panel. */
export interface EntryTab {
  id: string
  label: string
  /** The list whose length stands behind the label. */
  counts?: 'registered' | 'playing' | 'eliminated' | 'queued'
  /** What is typed there stays while another part is open. */
  keepsInput?: boolean
  show: (panel: EntryPanel) => ReactNode
}

interface EntryTabsProps {
  panel: EntryPanel
  tabs: readonly EntryTab[]
  /** How many wait for a place, in panels that show them. */
  queued?: number
  /** The open part, where something else knows it too. */
  part?: string
  onPartChange?: (part: string) => void
}

/** The parts of a panel that manages a tournament's entries. */
export function EntryTabs({ panel, tabs, queued = 0, part, onPartChange }: EntryTabsProps) {
  useLostPrizes(panel)
  const { registered, playing, eliminated, seatedLater } = panel.lists
  const lengths = {
    registered: registered.length,
    playing: playing.length,
    eliminated: eliminated.length,
    queued,
  }
  return (
    <>
      <PanelTabs
        tabs={tabs.map(({ id, label, counts, keepsInput, show }) => ({
          id,
          label: counts ? `${label} (${lengths[counts]})` : label,
          waiting: counts === 'registered' ? seatedLater.length : undefined,
          keepsInput,
          content: show(panel),
        }))}
        label="Игроки турнира"
        value={part}
        onChange={onPartChange}
      >
        <Requests panel={panel} />
      </PanelTabs>
      {panel.dialog}
    </>
  )
}

import { Tabs } from '@mantine/core'
import { useUncontrolled } from '@mantine/hooks'
import { type ReactNode, useEffect, useRef } from 'react'
import classes from './PanelTabs.module.css'

export interface PanelTab {
  id: string
  label: string
  content: ReactNode
  /** How many wait there for an answer. */
  waiting?: number
  /** What is typed there stays while another tab is open. */
  keepsInput?: boolean
}

interface PanelTabsProps {
  tabs: PanelTab[]
  label: string
  /** The tab shown first, if it isn't the first one. */
  opensAt?: string
  /** The open tab, for a panel that changes it by itself. */
  value?: string
  onChange?: (id: string) => void
  panelClass?: string
}

/** The parts of a panel. On a phone their names scroll sideways in one line, the open one in the middle. */
export function PanelTabs({ tabs, label, opensAt, value, onChange, panelClass }: PanelTabsProps) {
  const [open, setOpen] = useUncontrolled({ value, defaultValue: opensAt ?? tabs[0]?.id, onChange })
  const strip = useRef<HTMLDivElement>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the open tab is found in the page
  useEffect(() => {
    const tab = strip.current?.querySelector<HTMLElement>('[aria-selected="true"]')
    if (!strip.current || !tab) return
    const left = tab.offsetLeft - (strip.current.clientWidth - tab.clientWidth) / 2
    strip.current.scrollTo({ left, behavior: 'smooth' })
  }, [open])

  return (
    <Tabs value={open} onChange={(id) => id && setOpen(id)} keepMounted={false}>
      <Tabs.List ref={strip} className={classes.list} aria-label={label}>
        {tabs.map((tab) => (
          <Tabs.Tab
            key={tab.id}
            value={tab.id}
            rightSection={tab.waiting ? <span className={classes.waiting}>{tab.waiting}</span> : undefined}
          >
            {tab.label}
          </Tabs.Tab>
        ))}
      </Tabs.List>
      {tabs.map((tab) => (
        <Tabs.Panel key={tab.id} className={panelClass} value={tab.id} keepMounted={tab.keepsInput}>
          {tab.content}
        </Tabs.Panel>
      ))}
    </Tabs>
  )
}

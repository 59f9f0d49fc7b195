import { Tabs } from '@mantine/core'
import type { ReactNode } from 'react'
import classes from './PanelTabs.module.css'

export interface PanelTab {
  id: string
  label: string
  content: ReactNode
  /** What is typed there stays while another tab is open. */
  keepsInput?: boolean
}

interface PanelTabsProps {
  tabs: PanelTab[]
  label: string
  /** The tab shown first, if it isn't the first one. */
  opensAt?: string
}

/** The parts of a panel. On a phone their names scroll sideways in one line. */
export const PanelTabs = ({ tabs, label, opensAt }: PanelTabsProps) => (
  <Tabs defaultValue={opensAt ?? tabs[0]?.id} keepMounted={false}>
    <Tabs.List className={classes.list} aria-label={label}>
      {tabs.map((tab) => (
        <Tabs.Tab
          key={tab.id}
          value={tab.id}
          onClick={(event) => event.currentTarget.scrollIntoView(IN_THE_MIDDLE)}
        >
          {tab.label}
        </Tabs.Tab>
      ))}
    </Tabs.List>
    {tabs.map((tab) => (
      <Tabs.Panel key={tab.id} value={tab.id} keepMounted={tab.keepsInput}>
        {tab.content}
      </Tabs.Panel>
    ))}
  </Tabs>
)

const IN_THE_MIDDLE = { block: 'nearest', inline: 'center', behavior: 'smooth' } as const

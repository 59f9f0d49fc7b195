import { Tabs } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useLasting } from '../dialogs/left.ts'
import { mayLeave, UnsavedWorkContext, useUnsavedInside } from '../dialogs/unsaved-work.ts'
import { WaitingCount } from '../marks/WaitingCount.tsx'
import { useCurrentInView } from '../scrolling/use-current-in-view.ts'
import classes from './PanelTabs.module.css'
import { SectionHeading } from './SectionHeading.tsx'

interface Tab {
  id: string
  label: string
  content: ReactNode
  /** Beside the name, where there is room. */
  icon?: LucideIcon
  /** Nothing to show there yet. */
  isOff?: boolean
  /** How many are not to be forgotten there. */
  waiting?: number
  /** How many there are. */
  count?: number
  /** What is typed there stays while another tab is open. */
  keepsInput?: boolean
}

interface PanelTabsProps {
  tabs: Tab[]
  label: string
  /** Names them in their own line, where they are a section of a page that has tabs already. */
  title?: string
  /** The open tab, where something else knows it too. */
  value?: string
  onChange?: (id: string) => void
  panelClass?: string
  /** What stands beside the names, whichever tab is open. */
  children?: ReactNode
}

/** The parts of a panel. Names that find no room scroll sideways in one line, the open one in the middle. */
export function PanelTabs({
  tabs,
  label,
  title,
  value,
  onChange,
  panelClass = '',
  children,
}: PanelTabsProps) {
  const [chosen, setChosen] = useLasting<string | undefined>(`tab ${label}`, undefined)
  const open = (tabs.find((tab) => tab.id === (value ?? chosen)) ?? tabs[0])?.id
  const strip = useCurrentInView<HTMLDivElement>(open)
  const [unsaved, unsavedContext] = useUnsavedInside()
  const choose = async (id: string | null) => {
    if (id && (await mayLeave(unsaved))) (onChange ?? setChosen)(id)
  }

  return (
    // Otherwise the kit puts a hidden tab to sleep, and nobody asks about what is typed there when the page is left.
    <Tabs value={open} onChange={choose} keepMounted={false} keepMountedMode="display-none">
      <div className={classes.head} data-titled={title && true}>
        {title && <SectionHeading title={title} />}
        <Tabs.List ref={strip} className={classes.list} aria-label={label}>
          {tabs.map((tab) => (
            <Tabs.Tab
              key={tab.id}
              value={tab.id}
              disabled={tab.isOff}
              leftSection={tab.icon && <tab.icon className={classes.icon} size={18} aria-hidden />}
              rightSection={tab.waiting ? <WaitingCount count={tab.waiting} /> : undefined}
            >
              {tab.label}
              {tab.count !== undefined && <span className="figures"> {tab.count}</span>}
            </Tabs.Tab>
          ))}
        </Tabs.List>
        {children}
      </div>
      {tabs.map((tab) => (
        <Tabs.Panel
          key={tab.id}
          className={`${classes.panel} ${panelClass}`}
          value={tab.id}
          keepMounted={tab.keepsInput}
        >
          {tab.keepsInput ? (
            tab.content
          ) : (
            <UnsavedWorkContext value={unsavedContext}>{tab.content}</UnsavedWorkContext>
          )}
        </Tabs.Panel>
      ))}
    </Tabs>
  )
}

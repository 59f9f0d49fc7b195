/*
 * Draws the tabs it is given as one row of buttons, either as a single group or split by section.
 * It keeps no state: a touch calls `openTab.open`, and the new `openTab` comes back through the
 * props. Each entry gets only its own tab, number and mark, so that a switch redraws just the
 * entries it concerns.
 */
import { UnstyledButton } from '@mantine/core'
import { memo } from 'react'
import { WaitingCount } from '@/ui/marks/WaitingCount.tsx'
import { useCurrentInView } from '@/ui/scrolling/use-current-in-view.ts'
import type { PanelNavigation } from './navigation.ts'
import classes from './PanelStrip.module.css'
import { groupBySection, type TabEntry } from './tabs.ts'

interface PanelStripProps<Id extends string> extends PanelNavigation<Id> {
  /** Names the sections too, for a panel inside a page that has no sidebar of its own. */
  hasSections?: boolean
}

/** The tabs in one line above the content; it scrolls sideways where they are too many. */
export function PanelStrip<Id extends string>(props: PanelStripProps<Id>) {
  const { tabs, openTab, waiting = {}, label, hasSections } = props
  const strip = useCurrentInView<HTMLElement>(openTab.tab.id)
  // Without sections there is one group, and `label` serves merely as its key. With them, tabs
  // that have no `section` are left out.
  const groups = hasSections ? groupBySection(tabs) : [{ section: label, tabs }]
  return (
    <nav ref={strip} className={classes.strip} aria-label={label}>
      {groups.map(({ section, tabs }) => (
        <div key={section} className={classes.group}>
          {hasSections && <small>{section}</small>}
          {tabs.map((tab) => (
            <Entry
              key={tab.id}
              tab={tab}
              isCurrent={tab.id === openTab.tab.id}
              waiting={waiting[tab.id]}
              open={openTab.open}
            />
          ))}
        </div>
      ))}
    </nav>
  )
}

interface EntryProps<Id extends string> {
  tab: TabEntry<Id>
  isCurrent: boolean
  waiting?: number
  open: (id: Id) => void
}

function DrawnEntry<Id extends string>({ tab, isCurrent, waiting, open }: EntryProps<Id>) {
  const { id, label, icon: Icon } = tab
  return (
    <UnstyledButton
      className={classes.tab}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={() => open(id)}
    >
      <Icon size={18} aria-hidden />
      {label}
      <WaitingCount count={waiting} />
    </UnstyledButton>
  )
}

/**
 * Skips an entry whose props are the same, which needs an `open` that stays the same function. The
 * cast brings back the type parameter that `memo` loses.
 */
const Entry = memo(DrawnEntry) as typeof DrawnEntry

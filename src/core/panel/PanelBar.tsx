/*
 * Splits a panel's tabs between a bar and a sheet and draws both with the same `entry`, so a touch
 * in either opens the tab and closes the sheet. The open tab comes from `openTab`; the only state
 * kept here is whether the sheet is open. The lit place, the sum on the sheet's button and whether
 * that button is there at all are worked out from the two lists on each render, so a change to the
 * split reaches all of them.
 */
import { ActionIcon, UnstyledButton } from '@mantine/core'
import { type LucideIcon, Menu, X } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { useNavigate } from 'react-router'
import { useLayer } from '@/ui/dialogs/use-layer.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { WaitingCount } from '@/ui/marks/WaitingCount.tsx'
import type { PanelAction, PanelNavigation } from './navigation.ts'
import classes from './PanelBar.module.css'
import { groupBySection, pickTabs, type TabEntry } from './tabs.ts'

export interface PanelSheet<Id extends string> {
  /**
   * Without tabs of its own it shows all that the bar leaves out, by section. With some few of its own the button
   * that opens it takes the name of the one that is open.
   */
  title?: string
  /**
   * An empty list counts as named too: the sheet then has no tabs, and without actions its button
   * goes away.
   */
  tabs?: readonly Id[]
  actions?: readonly PanelAction[]
}

interface PanelBarProps<Id extends string> extends PanelNavigation<Id> {
  bar?: readonly Id[]
  sheet?: Omit<PanelSheet<Id>, 'actions'>
  /**
   * Already narrowed by `Panel` to those this person may open, which is why `sheet` comes without
   * its own.
   */
  actions: readonly PanelAction[]
}

const ROOM = 4

/** The phone's navigation: a bar for the thumb and a sheet for the rest. */
export function PanelBar<Id extends string>(props: PanelBarProps<Id>) {
  const { tabs, openTab, waiting = {}, label, bar, sheet = {}, actions } = props
  const navigate = useNavigate()
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)
  useLayer(isOpen, close)

  // Only the default is cut to `ROOM`; a named `bar` is taken whole, less the ids that aren't
  // among `tabs`.
  const inBar = bar ? pickTabs(tabs, bar) : tabs.slice(0, ROOM)
  // Leftovers are found by comparing objects, which works because the bar's entries are taken from
  // the same `tabs`. Grouping drops a tab that has no `section`, so outside the bar a tab needs
  // one to appear in the sheet.
  const groups = sheet.tabs
    ? [{ section: sheet.title ?? 'Дополнительно', tabs: pickTabs(tabs, sheet.tabs) }]
    : groupBySection(tabs.filter((tab) => !inBar.includes(tab)))
  const inSheet = groups.flatMap(({ tabs }) => tabs)
  const openInSheet = inSheet.find(({ id }) => id === openTab.tab.id)
  // Once the sheet is open its button goes back to the general name and icon, as the sheet itself
  // then marks the open tab.
  const named = sheet.tabs && !isOpen ? openInSheet : undefined
  // Tabs without a number count as 0: with 2, nothing and 3 behind them the button shows 5.
  const waitingInSheet = inSheet.reduce((sum, { id }) => sum + (waiting[id] ?? 0), 0)

  const hasMore = inSheet.length + actions.length > 0
  // The sheet's button stands right after the bar's entries, so its index is `inBar.length`: 4
  // after four tabs. A tab found in neither list gives -1, which leaves `data-lit` out, while
  // `--current` is held at 0.
  const current = isOpen || openInSheet ? inBar.length : inBar.findIndex(({ id }) => id === openTab.tab.id)

  const entry = ({ id, label, icon, isLive }: TabEntry<Id>) => (
    <Entry
      key={id}
      icon={icon}
      label={label}
      waiting={waiting[id]}
      isLive={isLive}
      isCurrent={id === openTab.tab.id}
      onClick={() => {
        // `open` may first ask about unsaved work; the sheet closes without waiting for the
        // answer.
        openTab.open(id)
        close()
      }}
    />
  )
  return (
    <>
      {isOpen && (
        <>
          <button type="button" className={classes.dim} aria-label="Закрыть" onClick={close} />
          <section className={classes.sheet} aria-label="Ещё">
            <ActionIcon className={classes.close} aria-label="Закрыть" onClick={close}>
              <X size={20} />
            </ActionIcon>
            {groups.map(({ section, tabs }) => (
              <div key={section} className={classes.group} data-sections={!sheet.tabs || undefined}>
                <h2>{section}</h2>
                {tabs.map(entry)}
              </div>
            ))}
            {actions.length > 0 && (
              <div className={classes.actions}>
                {actions.map(({ label, icon, to, onClick, isDanger }) => (
                  <Entry
                    key={label}
                    icon={icon}
                    label={label}
                    isDanger={isDanger}
                    onClick={() => {
                      close()
                      // An action may have both: its `onClick` runs before the page changes to
                      // `to`.
                      onClick?.()
                      if (to) navigate(to)
                    }}
                  />
                ))}
              </div>
            )}
          </section>
        </>
      )}
      <nav
        className={classes.bar}
        aria-label={label}
        data-lit={current >= 0 || undefined}
        style={
          { '--current': Math.max(0, current), '--entries': inBar.length + Number(hasMore) } as CSSProperties
        }
      >
        {inBar.map(entry)}
        {hasMore && (
          <Entry
            icon={named?.icon ?? Menu}
            label={named?.label ?? 'Ещё'}
            waiting={waitingInSheet}
            isCurrent={!isOpen && Boolean(openInSheet)}
            isExpanded={isOpen}
            onClick={() => setIsOpen(!isOpen)}
          />
        )}
      </nav>
    </>
  )
}

interface EntryProps {
  icon: LucideIcon
  label: string
  waiting?: number
  /**
   * The dot is left out on the tab that is open, but `data-live` stays.
   */
  isLive?: boolean
  isCurrent?: boolean
  /** For the entry that opens the sheet. */
  isExpanded?: boolean
  isDanger?: boolean
  onClick: () => void
}

function Entry(props: EntryProps) {
  const { icon: Icon, label, waiting, isLive, isCurrent, isExpanded, isDanger, onClick } = props
  return (
    <UnstyledButton
      className={classes.entry}
      aria-current={isCurrent ? 'page' : undefined}
      aria-expanded={isExpanded}
      data-danger={isDanger || undefined}
      data-live={isLive || undefined}
      onClick={onClick}
    >
      <Icon size={22} aria-hidden />
      {label}
      {isLive && !isCurrent && (
        <span className={classes.live}>
          <LiveDot />
        </span>
      )}
      <WaitingCount count={waiting} isOnCorner />
    </UnstyledButton>
  )
}

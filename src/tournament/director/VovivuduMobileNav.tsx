/*
 * Gives phones a bottom bar of main tabs and a sheet with the remaining ones. Both are drawn by
 * the same entry helper and choose through the same function, which reports the tab and closes the
 * sheet. The active tab comes from the parent, and the sheet's open state is local.
 */
import { ActionIcon, UnstyledButton } from '@mantine/core'
import { type LucideIcon, Menu, X } from 'lucide-react'
import { useState } from 'react'
import { type DirectorTab, VOVIVUDU_MOBILE_TABS, VOVIVUDU_MORE_TABS } from './tabs.ts'
import classes from './VovivuduMobileNav.module.css'

interface VovivuduMobileNavProps {
  activeTab: DirectorTab
  onTabChange: (tab: DirectorTab) => void
}

/** The phone's navigation: a bar for the thumb and a sheet for the rest. */
export function VovivuduMobileNav({ activeTab, onTabChange }: VovivuduMobileNavProps) {
  const [isOpen, setIsOpen] = useState(false)
  // Undefined when the active tab is not one of the sheet's. Otherwise the last button of the bar
  // borrows its icon and label, so the current tab stays visible with the sheet closed; opening
  // the sheet turns the button back into the menu.
  const activeInSheet = VOVIVUDU_MORE_TABS.find((tab) => tab.id === activeTab)
  // Closing also runs for tabs on the bar, so a sheet left open does not cover the newly chosen
  // screen.
  const choose = (tab: DirectorTab) => {
    onTabChange(tab)
    setIsOpen(false)
  }
  // Passed straight to map for both lists, hence the key is set inside.
  const entry = ({ id, label, icon }: { id: DirectorTab; label: string; icon: LucideIcon }) => (
    <Entry key={id} icon={icon} label={label} isActive={id === activeTab} onClick={() => choose(id)} />
  )
  return (
    <>
      {isOpen && (
        <>
          <button
            type="button"
            className={classes.dim}
            aria-label="Закрыть"
            onClick={() => setIsOpen(false)}
          />
          <section className={classes.sheet} aria-label="Дополнительно">
            <header>
              Дополнительно
              <ActionIcon aria-label="Закрыть" onClick={() => setIsOpen(false)}>
                <X size={20} />
              </ActionIcon>
            </header>
            <div className={classes.grid}>{VOVIVUDU_MORE_TABS.map(entry)}</div>
          </section>
        </>
      )}
      <nav className={classes.bar} aria-label="Разделы турнира">
        {VOVIVUDU_MOBILE_TABS.map(entry)}
        <Entry
          icon={(!isOpen && activeInSheet?.icon) || Menu}
          label={(!isOpen && activeInSheet?.label) || 'Ещё'}
          isActive={isOpen || Boolean(activeInSheet)}
          onClick={() => setIsOpen(!isOpen)}
        />
      </nav>
    </>
  )
}

interface EntryProps {
  icon: LucideIcon
  label: string
  isActive: boolean
  onClick: () => void
}

/**
 * An inactive entry gets undefined rather than false, because React would write
 * data-active="false" and a selector for the bare attribute would still match.
 */
function Entry({ icon: Icon, label, isActive, onClick }: EntryProps) {
  return (
    <UnstyledButton className={classes.entry} data-active={isActive || undefined} onClick={onClick}>
      <Icon size={22} aria-hidden />
      {label}
    </UnstyledButton>
  )
}

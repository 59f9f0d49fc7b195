/*
 * Lays out the director page: sidebar, header, tab strip, content and phone navigation. The open
 * tab belongs to the parent; the sidebar, the strip and the phone bar receive the same activeTab
 * and report a choice through the same onTabChange, so they cannot show different tabs. The one
 * state kept here is whether the sidebar is expanded, which the header button flips. The content
 * arrives as children and is drawn without knowing which tab it is.
 */
import { ActionIcon, Button, UnstyledButton } from '@mantine/core'
import { Globe, PanelLeft, Settings } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { createLogger } from '@/core/logger.ts'
import { useSite } from '@/core/site.ts'
import { BrandMark } from '@/ui/BrandMark.tsx'
import { LiveDot } from '@/ui/LiveDot.tsx'
import classes from './DirectorFrame.module.css'
import type { Tournament } from './queries.ts'
import { type DirectorTab, VOVIVUDU_TABS } from './tabs.ts'
import { VovivuduMobileNav } from './VovivuduMobileNav.tsx'
import { VovivuduSidebar } from './VovivuduSidebar.tsx'

const log = createLogger('TD')

interface DirectorFrameProps {
  /**
   * Held by the parent; a click changes nothing on screen until a new value comes back through
   * this prop.
   */
  activeTab: DirectorTab
  onTabChange: (tab: DirectorTab) => void
  /**
   * When undefined, the header leaves out the current tournament's name, and the live dot with it.
   */
  selected: Tournament | undefined
  children: ReactNode
}

/** Header and navigation of the director page around the open tab. */
export function DirectorFrame({ activeTab, onTabChange, selected, children }: DirectorFrameProps) {
  // Decides whether the link to the admin screen is drawn; the link to the site is unconditional.
  const { hasScreen } = useSite()
  // Starts collapsed on each mount and is not stored anywhere.
  const [isExpanded, setIsExpanded] = useState(false)
  return (
    <div className={classes.frame}>
      <VovivuduSidebar
        activeTab={activeTab}
        onTabChange={onTabChange}
        selectedTournament={selected}
        isExpanded={isExpanded}
      />
      <div className={classes.main}>
        <header className={classes.header}>
          <ActionIcon
            className={classes.toggle}
            aria-label={isExpanded ? 'Свернуть меню' : 'Развернуть меню'}
            aria-expanded={isExpanded}
            onClick={() => setIsExpanded(!isExpanded)}
          >
            <PanelLeft size={20} />
          </ActionIcon>
          <BrandMark />
          <div className={classes.brandText}>
            <div className={classes.name}>TAVRELLO</div>
            <div className={classes.caption}>tournament director</div>
          </div>
          {selected && (
            <div className={classes.current}>
              {selected.status === 'running' && <LiveDot />}
              <span>{selected.name}</span>
            </div>
          )}
          <nav className={classes.links} aria-label="Другие разделы">
            <HeaderLink to="/" icon={<Globe size={18} />} label="Сайт" />
            {hasScreen('/admin') && <HeaderLink to="/admin" icon={<Settings size={18} />} label="Админка" />}
          </nav>
        </header>
        <nav className={classes.strip} aria-label="Разделы турнира">
          {VOVIVUDU_TABS.map(({ id, label, icon: Icon }) => (
            <UnstyledButton
              key={id}
              data-active={id === activeTab || undefined}
              aria-current={id === activeTab ? 'page' : undefined}
              onClick={() => {
                // Logged before the callback, while activeTab still holds the tab being left.
                log.debug('Tab change:', activeTab, '->', id)
                onTabChange(id)
              }}
            >
              <Icon size={18} aria-hidden />
              {label}
            </UnstyledButton>
          ))}
        </nav>
        <main className={classes.content}>{children}</main>
      </div>
      <VovivuduMobileNav activeTab={activeTab} onTabChange={onTabChange} />
    </div>
  )
}

/** The label gives way on narrow screens; the icon keeps its name. */
function HeaderLink({ to, icon, label }: { to: string; icon: ReactNode; label: string }) {
  // Both forms are rendered and the breakpoint props show one of them: the labelled button from lg
  // upwards, the bare icon below it. The icon form needs its aria-label because it has no visible
  // text.
  return (
    <>
      <Button component={Link} to={to} variant="subtle" color="gray" leftSection={icon} visibleFrom="lg">
        {label}
      </Button>
      <ActionIcon component={Link} to={to} aria-label={label} hiddenFrom="lg">
        {icon}
      </ActionIcon>
    </>
  )
}

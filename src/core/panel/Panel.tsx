import { ActionIcon, Badge, Button } from '@mantine/core'
import { PanelLeft } from 'lucide-react'
import { memo, type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { useMayOpen } from '../session/may-open.ts'
import { Sidebar, SidebarGroup, SidebarItem, SidebarToggle } from '../shell/sidebar/Sidebar.tsx'
import { HeaderPlace } from './InHeader.tsx'
import type { PanelAction, PanelNavigation } from './navigation.ts'
import classes from './Panel.module.css'
import { PanelBar, type PanelSheet } from './PanelBar.tsx'
import { PanelStrip } from './PanelStrip.tsx'
import { groupBySection, pickTabs, type TabEntry } from './tabs.ts'

interface PanelProps<Id extends string> extends PanelNavigation<Id> {
  logo: ReactNode
  title: ReactNode
  /** Whose panel it is. */
  badge?: string
  caption?: ReactNode
  /** What all tabs are about right now; on phones it takes the caption's place. */
  subject?: ReactNode
  actions: readonly PanelAction[]
  startsExpanded?: boolean
  sidebarTop?: (isExpanded: boolean) => ReactNode
  /** At the sidebar's foot, together with its toggle, which otherwise stands in the header. */
  sidebarActions?: readonly PanelAction[]
  /** The tabs above the content on wide screens; without them there is no strip. */
  strip?: readonly Id[]
  /** The phone's bar has room for four: the first ones, if no others are named. */
  bar?: readonly Id[]
  /** What the phone's «Ещё» opens: all other tabs by section, if nothing else is named. */
  sheet?: PanelSheet<Id>
  /** The open tab's `PanelScreen`, and what stands above every tab. */
  children: ReactNode
}

/** The frame of a page with many tabs: header, sidebar and strip on wide screens, bar and sheet on phones. */
export function Panel<Id extends string>(props: PanelProps<Id>) {
  const { tabs, openTab, waiting = {}, label, logo, title, caption, subject, actions, children } = props
  const { badge, sidebarTop, sidebarActions, strip, bar, sheet } = props
  const mayOpen = useMayOpen()
  const offer = (actions: readonly PanelAction[] = []) => actions.filter(({ to }) => !to || mayOpen(to))
  const [isExpanded, setIsExpanded] = useState(props.startsExpanded ?? false)
  const toggle = () => setIsExpanded(!isExpanded)
  const [headerPlace, setHeaderPlace] = useState<HTMLElement | null>(null)
  const navigation = { tabs, openTab, waiting, label }
  return (
    <div className={classes.frame}>
      <Sidebar
        isExpanded={isExpanded}
        top={sidebarTop?.(isExpanded)}
        foot={
          sidebarActions && (
            <>
              {offer(sidebarActions).map((action) => (
                <SidebarItem key={action.label} {...action} />
              ))}
              <SidebarToggle label="Свернуть" isExpanded={isExpanded} onToggle={toggle} />
            </>
          )
        }
      >
        {groupBySection(tabs).map(({ section, tabs }) => (
          <SidebarGroup key={section} heading={section}>
            {tabs.map((tab) => (
              <SidebarTab
                key={tab.id}
                tab={tab}
                waiting={waiting[tab.id]}
                isCurrent={tab.id === openTab.tab.id}
                open={openTab.open}
              />
            ))}
          </SidebarGroup>
        ))}
      </Sidebar>
      <div className={classes.main}>
        <header className={classes.header}>
          {!sidebarActions && (
            <ActionIcon
              className={classes.toggle}
              aria-label={isExpanded ? 'Свернуть меню' : 'Развернуть меню'}
              aria-expanded={isExpanded}
              onClick={toggle}
            >
              <PanelLeft size={20} />
            </ActionIcon>
          )}
          <div className={classes.logo}>{logo}</div>
          <div className={classes.names}>
            <div className={classes.title}>
              <span>{title}</span>
              {badge && (
                <Badge variant="filled" size="sm">
                  {badge}
                </Badge>
              )}
            </div>
            {caption && <div className={classes.caption}>{caption}</div>}
          </div>
          {subject && <div className={classes.subject}>{subject}</div>}
          <div className={classes.live} ref={setHeaderPlace} data-in-sight />
          <nav className={classes.actions} aria-label="Другие разделы">
            {offer(actions).map((action) => (
              <HeaderAction key={action.label} {...action} />
            ))}
          </nav>
        </header>
        {strip && (
          <div className={classes.strip}>
            <PanelStrip {...navigation} tabs={pickTabs(tabs, strip)} />
          </div>
        )}
        <main className={classes.content}>
          <HeaderPlace value={headerPlace}>{children}</HeaderPlace>
        </main>
      </div>
      <PanelBar {...navigation} bar={bar} sheet={sheet} actions={offer(sheet?.actions)} />
    </div>
  )
}

interface SidebarTabProps<Id extends string> {
  tab: TabEntry<Id>
  isCurrent: boolean
  waiting?: number
  open: (id: Id) => void
}

const DrawnTab = <Id extends string>({ tab, open, ...state }: SidebarTabProps<Id>) => (
  <SidebarItem {...state} icon={tab.icon} label={tab.title ?? tab.label} onClick={() => open(tab.id)} />
)

const SidebarTab = memo(DrawnTab) as typeof DrawnTab

/** Its words give way where they find no room; the icon keeps its name. */
const HeaderAction = ({ label, icon: Icon, to, onClick }: PanelAction) => (
  <Button
    className={classes.action}
    variant="subtle"
    color="gray"
    aria-label={label}
    title={label}
    onClick={onClick}
    renderRoot={to ? (props: object) => <Link to={to} {...props} /> : undefined}
  >
    <Icon size={18} aria-hidden />
    <span className={classes.words}>{label}</span>
  </Button>
)

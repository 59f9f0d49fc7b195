import { UnstyledButton } from '@mantine/core'
import { ChevronLeft, type LucideIcon } from 'lucide-react'
import { createContext, type ReactNode, use, useEffect, useRef } from 'react'
import { NavLink } from 'react-router'
import { optional } from '@/ui/feedback/optional.tsx'
import { WaitingCount } from '@/ui/marks/WaitingCount.tsx'
import classes from './Sidebar.module.css'

/** Not needed before somebody collapses the sidebar, and heavier than the rest of it. */
const SidebarHint = optional(async () => (await import('./SidebarHint.tsx')).SidebarHint)

const IsExpanded = createContext(true)

interface SidebarProps {
  isExpanded: boolean
  top?: ReactNode
  foot?: ReactNode
  children: ReactNode
}

/** Navigation beside a page, on wide screens only; collapsed it keeps the icons. */
export function Sidebar({ isExpanded, top, foot, children }: SidebarProps) {
  const groups = useRef<HTMLDivElement>(null)
  const shown = useRef<Element>(null)
  // Links within the page lead elsewhere, too.
  useEffect(() => {
    const list = groups.current
    const current = list?.querySelector('[aria-current]')
    if (!list || !current || current === shown.current) return
    shown.current = current
    // `scrollIntoView` would also have Tab begin there instead of at the top of the page.
    const below = current.getBoundingClientRect().bottom - list.getBoundingClientRect().bottom
    if (below > 0) list.scrollTop += below + list.clientHeight / 2
  })
  return (
    <IsExpanded value={isExpanded}>
      <aside className={classes.sidebar} data-collapsed={!isExpanded || undefined}>
        {top}
        <div ref={groups} className={classes.groups}>
          {children}
        </div>
        {foot && <footer className={classes.foot}>{foot}</footer>}
      </aside>
    </IsExpanded>
  )
}

interface SidebarGroupProps {
  heading: string
  icon?: LucideIcon
  children: ReactNode
}

export const SidebarGroup = ({ heading, icon: Icon, children }: SidebarGroupProps) => (
  <nav aria-label={heading}>
    <p className={classes.heading} aria-hidden>
      {Icon && <Icon size={12} />} {heading}
    </p>
    {children}
  </nav>
)

interface SidebarItemProps {
  icon: LucideIcon
  label: string
  /** Where it leads; without an address it is a button. */
  to?: string
  onClick?: () => void
  /** A link knows by itself. */
  isCurrent?: boolean
  /** In the colour of what can't be undone. */
  isDanger?: boolean
  /** In the accent: what the whole site leads to. */
  isMain?: boolean
  /** How many wait there for an answer. */
  waiting?: number
}

export function SidebarItem(props: SidebarItemProps) {
  const { icon: Icon, label, to, onClick, isCurrent, isDanger, isMain, waiting } = props
  const isExpanded = use(IsExpanded)
  const shared = {
    className: classes.item,
    'aria-current': isCurrent ? ('page' as const) : undefined,
    'data-danger': isDanger || undefined,
    'data-main': isMain || undefined,
    onClick,
  }
  const content = (
    <>
      <Icon size={20} aria-hidden />
      <span className={classes.label}>{label}</span>
      <WaitingCount count={waiting} isOnCorner={!isExpanded} />
    </>
  )
  const item = to ? (
    <NavLink to={to} {...shared}>
      {content}
    </NavLink>
  ) : (
    <UnstyledButton {...shared}>{content}</UnstyledButton>
  )
  return isExpanded ? item : <SidebarHint label={label}>{item}</SidebarHint>
}

interface SidebarToggleProps {
  label: string
  isExpanded: boolean
  onToggle: () => void
}

/** The last line of a sidebar that has no toggle in the header beside it. */
export const SidebarToggle = ({ label, isExpanded, onToggle }: SidebarToggleProps) => (
  <UnstyledButton
    className={classes.item}
    aria-label={isExpanded ? `${label} меню` : 'Развернуть меню'}
    aria-expanded={isExpanded}
    onClick={onToggle}
  >
    <ChevronLeft size={20} className={classes.chevron} aria-hidden />
    <span className={classes.label}>{label}</span>
  </UnstyledButton>
)

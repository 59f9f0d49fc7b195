/*
 * Builds a club's desktop navigation from the shared list of tabs and the look that the staff have
 * set. The look can rename tabs, hide them, switch off the live count and supply the social
 * contacts. Tabs of the app open through `openTab`, whereas the ways out and the panel replace the
 * page, and social links open a new window. Whether the sidebar is expanded is held by the parent;
 * here it only decides what is drawn, and `onToggle` asks for a change.
 */
import { UnstyledButton } from '@mantine/core'
import { Globe, LogOut, Send, Settings, Spade, Users } from 'lucide-react'
import { ClubMark } from '@/club/ClubMark.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { contactLink } from '@/club/contacts.ts'
import type { DesktopLook } from '@/club/desktop-look.ts'
import type { ClubAppScope, ClubAppTab } from '@/club-app/scope.ts'
import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { groupBySection, type PanelTab, pickTabs } from '@/core/panel/tabs.ts'
import { useAuth } from '@/core/session/session.tsx'
import { Sidebar, SidebarGroup, SidebarItem, SidebarToggle } from '@/core/shell/sidebar/Sidebar.tsx'
import { useWaysOut } from '@/core/site/use-ways-out.ts'
import { isLive } from '@/tournament/record/statuses.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import classes from './ClubDesktopSidebar.module.css'

interface ClubDesktopSidebarProps {
  club: ClubRecord
  look: DesktopLook
  isStaff: boolean
  openTab: OpenTab<PanelTab<ClubAppTab, ClubAppScope>>
  isExpanded: boolean
  onToggle: () => void
}

/**
 * The keys must match those of `look.social`, and the order here is the order on the screen. `as
 * const` keeps the keys as literals, so that they can index the look and be compared with
 * 'telegram'.
 */
const SOCIAL = [
  { key: 'telegram', label: 'Telegram', icon: Send },
  { key: 'vk', label: 'ВКонтакте', icon: Users },
  { key: 'website', label: 'Сайт', icon: Globe },
] as const

/** A club's navigation at a desk, as its staff have arranged it. */
export function ClubDesktopSidebar(props: ClubDesktopSidebarProps) {
  const { club, look, isStaff, openTab, isExpanded, onToggle } = props
  const { site, panel } = useWaysOut(club.id)
  const { signOut } = useAuth()
  const { data: tournaments = [] } = useTournaments(club.id)
  // With the badge switched off the count is zero, which silences both places that use it: the
  // line under the club's name falls back to its usual words, and the tournaments tab gets 0.
  const live = look.showLiveBadge ? tournaments.filter(({ status }) => isLive(status)).length : 0
  // `||` rather than `??`, so a label that the staff have emptied also falls back to the tab's
  // own.
  const labelOf = (tab: { id: string; label: string }) => look.navLabels[tab.id] || tab.label
  // Only an explicit false hides a tab. One that the look doesn't mention stays visible, so a
  // newly added tab appears without a change to saved looks.
  const isShown = ({ id }: { id: string }) => look.visibleSections[id] !== false
  // Taken out by id because the foot draws it next to signing out, still subject to `isShown`.
  const [profile] = pickTabs(CLUB_APP_TABS, ['profile'])
  const social = SOCIAL.filter(({ key }) => look.social[key].trim()).map(({ key, label, icon }) => {
    const typed = look.social[key]
    const link = contactLink(key, typed)
    const isHandle = key === 'telegram' && !typed.startsWith('http')
    return { key, label: isHandle || !link ? typed : label, icon, link }
  })
  const item = (tab: PanelTab<ClubAppTab, ClubAppScope>, waiting?: number) => (
    <SidebarItem
      key={tab.id}
      icon={tab.icon}
      label={labelOf(tab)}
      waiting={waiting}
      isCurrent={tab.id === openTab.tab.id}
      onClick={() => openTab.open(tab.id)}
    />
  )
  // Only some of this needs the expanded state: the club's name disappears when collapsed, so the
  // button then carries it as `aria-label`, and the social group is left out altogether. A contact
  // without a link becomes plain text instead of a button that would do nothing.
  return (
    <Sidebar
      isExpanded={isExpanded}
      top={
        <UnstyledButton
          className={classes.club}
          aria-label={isExpanded ? undefined : club.name}
          onClick={() => openTab.open('home')}
        >
          <ClubMark club={club} size={40} />
          {isExpanded && (
            <span>
              <strong>{club.name}</strong>
              <small data-live={live > 0 || undefined}>
                <LiveDot /> {live ? `${live} Live` : 'Покер клуб'}
              </small>
            </span>
          )}
        </UnstyledButton>
      }
      foot={
        <>
          <SidebarItem icon={Spade} label={site.label} onClick={() => location.assign(site.address)} />
          {isStaff && (
            <SidebarItem icon={Settings} label="Админ клуба" onClick={() => location.assign(panel)} />
          )}
          {profile && isShown(profile) && item(profile)}
          <SidebarItem icon={LogOut} label="Выйти" onClick={() => signOut()} />
          <SidebarToggle label="Свернуть" isExpanded={isExpanded} onToggle={onToggle} />
        </>
      }
    >
      {groupBySection(CLUB_APP_TABS.filter(isShown)).map(({ section, tabs }) => (
        <SidebarGroup key={section} heading={section}>
          {tabs.map((tab) => item(tab, tab.id === 'tournaments' ? live : undefined))}
        </SidebarGroup>
      ))}
      {isExpanded && social.length > 0 && (
        <SidebarGroup heading="Соцсети">
          {social.map(({ key, label, icon: Icon, link }) =>
            link ? (
              <SidebarItem
                key={key}
                icon={Icon}
                label={label}
                onClick={() => window.open(link, '_blank', 'noopener,noreferrer')}
              />
            ) : (
              <p key={key} className={classes.contact}>
                <Icon size={20} aria-hidden /> {label}
              </p>
            ),
          )}
        </SidebarGroup>
      )}
    </Sidebar>
  )
}

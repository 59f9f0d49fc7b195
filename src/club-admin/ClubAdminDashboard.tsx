/*
 * Draws the panel in which the open club is run. The role from the club context decides which tabs
 * there are, the address decides which of them is open, and the resulting `openTab` steers the
 * rest: the caption, which banners and actions are shown, and the data handed to the tab's screen.
 */
import { useDocumentTitle } from '@mantine/hooks'
import { Globe, LogOut, Timer } from 'lucide-react'
import { ClubMark } from '@/club/ClubMark.tsx'
import RoleOffers from '@/club/RoleOffers.tsx'
import { useFailedPosts } from '@/club-site/telegram/failed-posts.ts'
import { useDynamicManifest } from '@/club-site/use-dynamic-manifest.ts'
import type { PanelAction } from '@/core/panel/navigation.ts'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { Panel } from '@/core/panel/Panel.tsx'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { tabsForRole } from '@/core/panel/tabs.ts'
import { useMayOpen } from '@/core/session/may-open.ts'
import { useLeave } from '@/core/session/use-leave.ts'
import { useGoneFromAddress } from '@/core/site/in-address.ts'
import { HOUSE_COLOUR } from '@/ui/theme/colour.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { ClubSwitch } from './ClubSwitch.tsx'
import { useChosenClub } from './chosen-club.ts'
import { useOpenClub } from './club-context.tsx'
import { ClubAdminInstallBanner } from './install/ClubAdminInstallBanner.tsx'
import { PortalQuestion } from './PortalQuestion.tsx'
import { CURRENT_TOURNAMENT } from './panel.ts'
import { CLUB_ADMIN_TABS } from './tabs.ts'

/** Where a club is run: one tab at a time, as many as the person's role allows. */
export function ClubAdminDashboard() {
  const { club, lostClub, role, isOwner } = useOpenClub()
  const leave = useLeave()
  const mayOpen = useMayOpen()
  const tabs = tabsForRole(CLUB_ADMIN_TABS, role)
  const openTab = useTabInAddress(tabs)
  const { data: failedPosts = [] } = useFailedPosts(club.id)
  const { named, choose } = useChosenClub()
  // True when the open club was lost, or when the address names another club than the one opened:
  // with `named` at `b` and `club.id` at `a` the second message is used. An address that names no
  // club is no mismatch. The callback chooses the open club with `replace`, so the address agrees
  // with the screen again.
  useGoneFromAddress(
    Boolean(lostClub) || (Boolean(named) && named !== club.id),
    lostClub
      ? `Клуб «${lostClub.name}» вам больше недоступен. Открыт «${club.name}»`
      : 'Клуб из ссылки вам недоступен',
    () => choose(club.id, { replace: true }),
  )

  // `||` rather than `??`, so an empty name or colour falls back as well as a missing one.
  const appName = useDynamicManifest({
    clubId: club.id,
    clubName: club.name || 'Покерный клуб',
    primaryColor: club.primary_color || HOUSE_COLOUR,
    logoUrl: club.logo_url,
    startUrl: '/club-admin',
  })
  // Mantine's hook ignores a blank title, so the tab keeps its present one until there is an
  // `appName`.
  useDocumentTitle(appName ?? '')

  // On a phone, messages with «Вернуть» lie over the header: a tap that misses them must not sign anybody out.
  const isInHall = useScreen('phone') && Boolean(openTab.details.tournament)
  const clubPage = `/club/${club.id}`
  // Gets either `to` or `onClick`, never both: a link for whoever may open `/vovivudu`, otherwise
  // a step inside this panel to the tournaments tab.
  const director: PanelAction = {
    label: 'Директор',
    icon: Timer,
    // The platform's own screen is its administrators'.
    ...(mayOpen('/vovivudu')
      ? { to: '/vovivudu' }
      : { onClick: () => openTab.open('tournaments', { tournament: CURRENT_TOURNAMENT }) }),
  }
  const site: PanelAction = { label: 'Сайт клуба', icon: Globe, to: clubPage }
  const exit: PanelAction = { label: 'Выйти', icon: LogOut, onClick: leave, isDanger: true }
  // The header loses its actions only on a phone with a tournament open; the sheet still offers
  // the way out there. The banners give way to an open tournament at any width.
  return (
    <Panel
      tabs={tabs}
      openTab={openTab}
      waiting={{ telegram: failedPosts.length }}
      label="Разделы клуба"
      logo={<ClubMark club={club} size={40} />}
      title={<ClubSwitch club={club} />}
      badge="CLUB"
      caption={openTab.tab.label}
      actions={isInHall ? [] : [director, exit, site]}
      startsExpanded
      sidebarActions={[site, director, exit]}
      sheet={{ actions: [...(isOwner ? [director] : []), { label: 'Сайт', icon: Globe, to: '/' }, exit] }}
    >
      {/* A running clock needs all the room that there is. */}
      {!openTab.details.tournament && (
        <>
          <ClubAdminInstallBanner />
          <RoleOffers />
          <PortalQuestion />
        </>
      )}
      <PanelScreen isPage tab={openTab.tab} data={{ club, clubId: club.id, openTab }} />
    </Panel>
  )
}

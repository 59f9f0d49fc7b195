/*
 * Puts the app of a signed-in player behind the club's consent documents and frames it to fit the
 * screen. ClubOfPlayer passes the club through ClubConsentGate, so ClubApp and its hooks run only
 * once no document is missing. ClubApp then gathers membership, staff rights, app content and
 * desktop look, waits for what it can't do without, and hands one ClubPlayerApp a header and frame
 * chosen by width. Outside rendering, prepare starts the same code and data loading ahead, reading
 * the address and the query cache directly because hooks can't be used there.
 */
import { type CSSProperties, Suspense, useState } from 'react'
import { matchPath } from 'react-router'
import type { ClubRecord } from '@/club/club.ts'
import { useClubContent } from '@/club/content.ts'
import { type DesktopLook, readDesktopLook } from '@/club/desktop-look.ts'
import { clubOfHost, hostKey } from '@/club/served-club.ts'
import { ClubPlayerApp } from '@/club-app/ClubPlayerApp.tsx'
import { fetchHome } from '@/club-app/home/HomeTab.tsx'
import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { useClubMembership } from '@/club-app/use-club-membership.ts'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { isInstalledApp } from '@/core/device/installation.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { queries } from '@/core/reading/query-client.ts'
import { useStaffClubs } from '@/core/session/own-clubs.ts'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import { useSite } from '@/core/site/site.ts'
import { getClubSubdomain, getCustomDomain, getSiteAddress } from '@/core/site/site-mode.ts'
import { askForOwnPlayer } from '@/player/own-player.ts'
import { askForTournaments } from '@/tournament/schedule/queries.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { AccentTheme } from '@/ui/theme/AccentTheme.tsx'
import { isScreen, useScreen } from '@/ui/theme/use-screen.ts'
import { ClubAppHeader } from './ClubAppHeader.tsx'
import classes from './ClubOfPlayer.module.css'
import ClubConsentGate from './consent/ClubConsentGate.tsx'
import { PwaInstallBanner } from './PwaInstallBanner.tsx'
import { usePageGround } from './page-ground.ts'
import { useAppContent } from './use-dynamic-manifest.ts'

/**
 * Loaded apart from this module, so a narrow screen needn't download the sidebar; prepare fetches
 * it ahead for desktops.
 */
const ClubDesktopSidebar = lazyScreen(() =>
  import('./ClubDesktopSidebar.tsx').then((module) => ({ default: module.ClubDesktopSidebar })),
)

/**
 * An id in the path wins over the one cached for the host. getQueryData only reads the cache and
 * starts no request, so the result is undefined when neither source has an id.
 */
const findClubId = () =>
  matchPath('/club/:clubId', location.pathname)?.params.clubId ??
  queries.getQueryData<string>(hostKey(clubOfHost(getClubSubdomain(location), getCustomDomain(location))))

export function prepare() {
  const session = getStoredSession()
  // The requests for the player and the tournaments are started but not waited for: only the
  // promises in the returned list hold the caller back.
  if (session) askForOwnPlayer(session.user)
  const clubId = findClubId()
  // The path segment can be any text and the cache can be empty, so tournaments are asked for only
  // with a well-formed id.
  if (isUuid(clubId)) askForTournaments(clubId)
  // On a narrow screen the first entry is just false, which Promise.all passes through as an
  // already finished value.
  return Promise.all([isScreen('desktop') && ClubDesktopSidebar.fetch(), fetchHome()])
}

/**
 * A full page load rather than a route change, since the aggregator may be on another host.
 */
const leave = () => location.assign(getSiteAddress('aggregator', '/', location))

/** The club for somebody who is signed in, once he has accepted its documents. */
export default function ClubOfPlayer({ club }: { club: ClubRecord }) {
  const { isClubSite } = useSite()
  // An installed app has neither an address nor a way back, and each start would lead here again.
  const isStuck = !isClubSite && isInstalledApp()
  return (
    <ClubConsentGate club={club} onRefuse={isStuck ? leave : undefined}>
      <ClubApp club={club} />
    </ClubConsentGate>
  )
}

/** One app for all widths, so that a turned device keeps what is typed and opened; a desk frames it as the club's staff have chosen. */
function ClubApp({ club }: { club: ClubRecord }) {
  const openTab = useTabInAddress(CLUB_APP_TABS)
  const isWide = useScreen('desktop')
  const isComing = useClubMembership(club)
  const isStaff = useStaffClubs().some(({ id }) => id === club.id)
  const { data: { pwa_show_banner: isShown } = {} } = useAppContent(club.id)
  const { query, getByKey } = useClubContent(isWide ? club.id : '')
  const look = readDesktopLook(getByKey, club)
  const ground = usePageGround(look)
  // Until the first toggle the state is undefined and follows the look, even one that arrives
  // late. With startsOpen true, the first toggle stores false, and from then on the stored choice
  // wins.
  const [isExpanded = look.startsOpen, setIsExpanded] = useState<boolean>()
  // A look that can't be read leaves the usual one.
  const isLookComing = query.isLoading && !query.failureCount
  // Whoever widens his window while he types goes on, and sees the look a moment later.
  const [isOpen, setIsOpen] = useState(false)
  // Set during rendering, so React renders again at once, before any children; the isOpen test
  // keeps this from looping. Nothing sets it back, so a later load can't replace the app with the
  // waiting state and lose what was typed.
  if (!isOpen && !isComing && !isLookComing) setIsOpen(true)
  if (!isOpen) return <WaitingState text={club.name} full />
  const sidebar = { club, look, isStaff, openTab, isExpanded, onToggle: () => setIsExpanded(!isExpanded) }
  return (
    <AccentTheme color={look.accentColor}>
      <ClubPlayerApp
        club={club}
        openTab={openTab}
        header={
          isWide ? (
            <Suspense fallback={<aside />}>
              <ClubDesktopSidebar {...sidebar} />
            </Suspense>
          ) : (
            <ClubAppHeader club={club} isStaff={isStaff} />
          )
        }
        desk={isWide ? frameOf(look, ground) : undefined}
      >
        <PwaInstallBanner clubName={club.name} bannerEnabled={!isShown || isShown === 'true'} />
      </ClubPlayerApp>
    </AccentTheme>
  )
}

/**
 * The ground is spread first, so the club's font has the last word; without a ground the spread
 * adds nothing.
 */
const frameOf = ({ bgStyle, sidebarTheme, customFont }: DesktopLook, ground?: CSSProperties) => ({
  className: classes.frame,
  'data-ground': bgStyle,
  'data-sidebar': sidebarTheme,
  style: { ...ground, fontFamily: customFont || undefined },
})

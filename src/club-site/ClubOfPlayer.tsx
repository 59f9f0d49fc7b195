import { Suspense } from 'react'
import { matchPath } from 'react-router'
import type { ClubRecord } from '@/club/club.ts'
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
import { isScreen, useScreen } from '@/ui/theme/use-screen.ts'
import { ClubAppHeader } from './ClubAppHeader.tsx'
import ClubConsentGate from './consent/ClubConsentGate.tsx'
import { PwaInstallBanner } from './PwaInstallBanner.tsx'
import { useAppContent } from './use-dynamic-manifest.ts'

const ClubDesktopView = lazyScreen(() =>
  import('./ClubDesktopView.tsx').then((module) => ({ default: module.ClubDesktopView })),
)

const findClubId = () =>
  matchPath('/club/:clubId', location.pathname)?.params.clubId ??
  queries.getQueryData<string>(hostKey(clubOfHost(getClubSubdomain(location), getCustomDomain(location))))

export function prepare() {
  const session = getStoredSession()
  if (session) askForOwnPlayer(session.user)
  const clubId = findClubId()
  if (isUuid(clubId)) askForTournaments(clubId)
  return Promise.all([isScreen('desktop') && ClubDesktopView.fetch(), fetchHome()])
}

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

/** The same tabs, whichever frame has room: widening the window keeps the open one. */
function ClubApp({ club }: { club: ClubRecord }) {
  const openTab = useTabInAddress(CLUB_APP_TABS)
  const isWide = useScreen('desktop')
  const isComing = useClubMembership(club)
  const isStaff = useStaffClubs().some(({ id }) => id === club.id)
  const { data: { pwa_show_banner: isShown } = {} } = useAppContent(club.id)
  const banner = <PwaInstallBanner clubName={club.name} bannerEnabled={!isShown || isShown === 'true'} />
  if (isComing) return <WaitingState text={club.name} full />
  if (!isWide)
    return (
      <ClubPlayerApp club={club} openTab={openTab} header={<ClubAppHeader club={club} isStaff={isStaff} />}>
        {banner}
      </ClubPlayerApp>
    )
  return (
    <Suspense fallback={<WaitingState full />}>
      <ClubDesktopView club={club} isStaff={isStaff} openTab={openTab} />
      {banner}
    </Suspense>
  )
}

/*
 * Lays out the wide front page, with clubs in the main column and the player's own things and
 * coming tournaments beside it. The parts from `lower` are imported lazily, and most of them stand
 * in `Later` with a height given for their place. The carousel and the schedule ask for the same
 * number of tournaments per club, through the shared `UPCOMING`.
 */
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { Later } from '@/ui/scrolling/Later.tsx'
import { OwnPlayer } from '../OwnPlayer.tsx'
import { ClubCarousel, UPCOMING } from './ClubCarousel.tsx'
import { ClubsWithSchedule } from './ClubsWithSchedule.tsx'
import { OwnNext } from './OwnNext.tsx'
import { Tonight } from './Tonight.tsx'
import { UpcomingTournamentsCarousel } from './UpcomingTournamentsCarousel.tsx'

/**
 * Importing one of the `lower` parts directly, here or in anything loaded at once, would pull its
 * code back into the first load. This one is rendered inside `OwnPlayer` and not `Later`.
 */
const OwnCard = lazyPart(() => import('./lower/OwnCard.tsx'))
const HomeSections = lazyPart(() => import('./lower/HomeSections.tsx'))
const HomeAside = lazyPart(() => import('./lower/HomeAside.tsx'))
const PortalFeaturesSection = lazyPart(() => import('./lower/PortalFeaturesSection.tsx'))
const AggregatorFooter = lazyPart(() => import('./lower/AggregatorFooter.tsx'))

/** The front page in two columns: the clubs, and beside them what starts next. */
export function AggregatorDesktopHome() {
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'portal' }}
      isFront
      isRefreshable
      top={<Tonight isWide />}
      aside={
        <>
          <OwnPlayer>
            <OwnCard />
          </OwnPlayer>
          <OwnNext />
          <UpcomingTournamentsCarousel />
          <Later height="40rem">
            <HomeAside />
          </Later>
        </>
      }
      footer={
        <Later height="22rem">
          <AggregatorFooter />
        </Later>
      }
    >
      <ClubCarousel />
      <Later height="31rem">
        <PortalFeaturesSection />
      </Later>
      <ClubsWithSchedule shown={3} upcoming={UPCOMING} />
      <Later height="82rem">
        <HomeSections leaders={6} results={8} />
      </Later>
    </PublicPage>
  )
}

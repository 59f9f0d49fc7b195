/*
 * Lays out the narrow front page as one column: tonight's heading, tournament slides, the player's
 * own card and next game, clubs, and the lower sections. The tournament query decides what stands
 * in the slides' place: a waiting row, a card that leads to the schedule, or the slides. Sections
 * below get smaller numbers than on the wide page, with two tournaments per club instead of three.
 */
import { Badge } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { TournamentSlides } from '@/tournament/schedule/cards/TournamentSlides.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Later } from '@/ui/scrolling/Later.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { OwnPlayer } from '../OwnPlayer.tsx'
import { ClubsWithSchedule } from './ClubsWithSchedule.tsx'
import { knownFirst } from './club-summaries.ts'
import { OwnNext } from './OwnNext.tsx'
import { Tonight } from './Tonight.tsx'

/**
 * Loaded through dynamic imports, so that their code stays apart from what the top of the page
 * needs.
 */
const OwnCard = lazyPart(() => import('./lower/OwnCard.tsx'))
const HomeSections = lazyPart(() => import('./lower/HomeSections.tsx'))
const AggregatorFooter = lazyPart(() => import('./lower/AggregatorFooter.tsx'))

const SECONDS = 4.5

/** The front page in one column. */
export function AggregatorMobileHome() {
  // The slides take the whole list without a filter by time, only with clubs that have not played
  // yet moved to the end.
  const query = useTournaments()
  // Pressing a slide only passes on its id. The details are drawn by `TournamentInAddress`, which
  // `PortalHome` renders next to this page.
  const details = useTournamentInAddress()
  return (
    <PublicPage
      width="player"
      head={{ pageSlug: 'portal' }}
      isFront
      isRefreshable
      footer={
        <Later height="40rem">
          <AggregatorFooter />
        </Later>
      }
    >
      <Tonight />
      <QueryState
        query={query}
        waiting={<WaitingRows count={1} height="23.25rem" />}
        empty={
          <Card
            title="Расписание турниров"
            caption="Следите за обновлениями"
            to="/tournaments"
            leading={<Trophy size={20} aria-hidden />}
            actions={<Badge variant="default">Турниры</Badge>}
          />
        }
      >
        {(tournaments) => (
          <TournamentSlides
            tournaments={knownFirst(tournaments)}
            pace={SECONDS}
            onOpen={({ id }) => details.open(id)}
          />
        )}
      </QueryState>
      <OwnPlayer>
        <OwnCard />
      </OwnPlayer>
      <OwnNext />
      <ClubsWithSchedule upcoming={2} />
      <Later height="50rem">
        <HomeSections leaders={5} results={5} />
      </Later>
    </PublicPage>
  )
}

/*
 * Loads the schedule, narrows it by the choices kept in the address, and hands the results to the
 * heading, the figures, the views and, on a desktop, the side column. A single `choice` object
 * serves both the side column and the views, so a club pressed in one narrows the other. Opening a
 * tournament goes through `details.open`, and `TournamentInAddress` stands once at the end of the
 * page for whichever part asked for it.
 */
import { Badge } from '@mantine/core'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { isLive } from '@/tournament/record/statuses.ts'
import { TournamentInAddress } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useNarrowed } from '@/tournament/schedule/filters/use-narrowed.ts'
import { type ListedTournament, useTournaments } from '@/tournament/schedule/queries.ts'
import { ScheduleFigures } from '@/tournament/schedule/ScheduleFigures.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { OwnPlayer } from '../OwnPlayer.tsx'
import { ScheduleAside } from './ScheduleAside.tsx'
import { ScheduleViews } from './ScheduleViews.tsx'
import { useScheduleChoice } from './use-schedule-choice.ts'

/**
 * One shared array, so that `tournaments` keeps its identity between renders while there is no
 * data. A literal `[]` in the component would be a new value each time and would upset anything
 * memoized by it.
 */
const NONE: readonly ListedTournament[] = []

/** Every tournament of the city's clubs: what runs, what comes, and how the past ones ended. */
export default function TournamentsPage() {
  const query = useTournaments()
  // After this line an empty schedule and one that hasn't arrived look alike, so the markup below
  // asks `query.data` which of them it is.
  const tournaments = query.data ?? NONE
  const choice = useScheduleChoice()
  const { shown, mine } = useNarrowed(tournaments, choice.filter)
  const details = useTournamentInAddress()
  const isWide = useScreen('desktop')
  // Counted after the filters, so the badge follows the chosen club or search and disappears when
  // no live tournament is left among them.
  const live = shown.filter(({ status }) => isLive(status)).length
  const open = ({ id }: ListedTournament) => details.open(id)
  return (
    <PublicPage
      width="public"
      head={{ pageSlug: 'tournaments' }}
      isRefreshable
      aside={
        isWide &&
        (query.data ? (
          <ScheduleAside
            tournaments={tournaments}
            open={shown.filter(({ status }) => status === 'registration').length}
            clubId={choice.filter.clubId}
            onClub={(clubId) => choice.change({ clubId })}
            onOpen={open}
          />
        ) : (
          <WaitingRows count={3} />
        ))
      }
    >
      <SectionHeading
        level={1}
        title="Турниры"
        caption={
          query.data && `${formatNumber(tournaments.length)} ${isWide ? 'запланировано' : 'в расписании'}`
        }
      >
        {live > 0 && !isWide && (
          <Badge color="live" leftSection={<LiveDot />}>
            {live} Live
          </Badge>
        )}
      </SectionHeading>
      {query.data ? (
        <>
          <ScheduleFigures all={tournaments} live={shown} played={isWide ? tournaments : shown} mine={mine} />
          {!isWide && <OwnPlayer />}
          <ScheduleViews tournaments={tournaments} shown={shown} mine={mine} choice={choice} onOpen={open} />
        </>
      ) : (
        <Unread query={query} waiting={<WaitingRows />} />
      )}
      <TournamentInAddress />
    </PublicPage>
  )
}

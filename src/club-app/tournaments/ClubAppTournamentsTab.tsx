/*
 * Shows a club's schedule as a list, with the player's own card and a summary of the schedule
 * beside it. One query feeds the caption, the live badge, the aside and the list, so their figures
 * agree. Choosing a tournament in the aside or in the list goes through the same `details.open`,
 * which takes its id. The screen width decides the wording, the badge, the format labels and
 * whether the own card also goes into the list.
 */
import { Badge } from '@mantine/core'
import { isLive } from '@/tournament/record/statuses.ts'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentList } from '@/tournament/schedule/TournamentList.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import type { ClubAppScope } from '../scope.ts'
import { CLUB_DESK_FORMAT_LABELS } from './format-labels.ts'
import { ScheduleAside } from './ScheduleAside.tsx'

/** What is played and what comes, with the way in. */
export default function ClubAppTournamentsTab({ club, openTab }: ClubAppScope) {
  const query = useTournaments(club?.id)
  const details = useTournamentInAddress()
  const isWide = useScreen('desktop')
  // An empty list stands in until the answer comes, so the aside can render at once. The caption
  // tests `query.data` itself and so doesn't claim zero tournaments while loading.
  const list = query.data ?? []
  const live = list.filter(({ status }) => isLive(status)).length
  // Built once for two places: the aside and, below desktop width, the inside of the list.
  const own = <OwnCard club={club} openTab={openTab} />
  return (
    <Columns
      aside={
        <>
          {own}
          <ScheduleAside tournaments={list} onOpen={({ id }) => details.open(id)} />
        </>
      }
    >
      <SectionHeading
        level={1}
        title={isWide ? 'Турниры клуба' : 'Турниры'}
        caption={query.data && `${formatNumber(list.length)} ${isWide ? 'в расписании' : 'запланировано'}`}
      >
        {isWide && live > 0 && (
          <Badge color="live" leftSection={<LiveDot />}>
            {live} LIVE
          </Badge>
        )}
      </SectionHeading>
      <QueryState query={query} waiting={<WaitingRows />} isEmpty={() => false}>
        {(tournaments) => (
          <TournamentList
            tournaments={tournaments}
            clubId={club?.id}
            formatLabels={isWide ? CLUB_DESK_FORMAT_LABELS : undefined}
            onOpen={({ id }) => details.open(id)}
          >
            {!isWide && own}
          </TournamentList>
        )}
      </QueryState>
    </Columns>
  )
}

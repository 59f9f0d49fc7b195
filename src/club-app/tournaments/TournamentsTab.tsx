/*
 * Shows the schedule with the player's standing and a summary beside it. The schedule and the
 * leaderboard are asked for separately, so the list doesn't wait for the standing. A tournament
 * chosen in either column opens by its id through the shared `details`, and the standing card
 * leads to the profile tab.
 */
import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentList } from '@/tournament/schedule/TournamentList.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { counted, TOURNAMENTS } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { WaitingRows } from '@/ui/States.tsx'
import { Columns } from '../Columns.tsx'
import type { ClubAppScope } from '../tabs.ts'
import { CLUB_APP_FORMAT_LABELS } from './format-labels.ts'
import { ScheduleAside } from './ScheduleAside.tsx'

/** What is played and what comes, with the way in. */
export default function TournamentsTab({ club, openTab }: ClubAppScope) {
  const query = useTournaments(club?.id)
  // The board serves only to work out the player's own standing below; its leading rows are not
  // drawn here, so a short one is enough.
  const { data: board } = useLeaderboard({ clubId: club?.id, limit: 3 })
  // Without a standing the card is left out and the aside begins with the schedule.
  const own = useOwnStanding(club?.id, board)
  const details = useTournamentInAddress()
  // Lets the aside render before the answer; the caption reads `query.data`, so no zero is shown
  // meanwhile.
  const list = query.data ?? []
  return (
    <Columns
      aside={
        <>
          {own && <PlayerStatsCard playerStats={own} onClick={() => openTab.open('profile')} />}
          <ScheduleAside tournaments={list} onOpen={({ id }) => details.open(id)} />
        </>
      }
    >
      <SectionHeading
        level={1}
        title="Турниры"
        caption={query.data && `${counted(list.length, TOURNAMENTS)} в расписании`}
      />
      <QueryState query={query} waiting={<WaitingRows />} isEmpty={() => false}>
        {(tournaments) => (
          <TournamentList
            tournaments={tournaments}
            hidesClub={Boolean(club)}
            formatLabels={CLUB_APP_FORMAT_LABELS}
            onOpen={({ id }) => details.open(id)}
          />
        )}
      </QueryState>
    </Columns>
  )
}

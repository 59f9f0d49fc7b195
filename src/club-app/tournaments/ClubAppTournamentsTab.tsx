import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentList } from '@/tournament/schedule/TournamentList.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { counted, TOURNAMENTS } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { WaitingRows } from '@/ui/States.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import type { ClubAppScope } from '../tabs.ts'
import { CLUB_APP_FORMAT_LABELS, CLUB_DESK_FORMAT_LABELS } from './format-labels.ts'
import { ScheduleAside } from './ScheduleAside.tsx'

/** What is played and what comes, with the way in. */
export default function ClubAppTournamentsTab({ club, openTab }: ClubAppScope) {
  const query = useTournaments(club?.id)
  const details = useTournamentInAddress()
  const isWide = useScreen('desktop')
  const list = query.data ?? []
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
        caption={query.data && `${counted(list.length, TOURNAMENTS)} в расписании`}
      />
      <QueryState query={query} waiting={<WaitingRows />} isEmpty={() => false}>
        {(tournaments) => (
          <TournamentList
            tournaments={tournaments}
            hidesClub={Boolean(club)}
            formatLabels={isWide ? CLUB_DESK_FORMAT_LABELS : CLUB_APP_FORMAT_LABELS}
            onOpen={({ id }) => details.open(id)}
          />
        )}
      </QueryState>
      {!isWide && own}
    </Columns>
  )
}

import { Stack } from '@mantine/core'
import type { ClubRecord } from '@/club/club.ts'
import { TournamentRow } from '@/tournament/schedule/cards/TournamentRow.tsx'
import { TournamentInAddress } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'

const SHOWN = 3

/** The next tournaments, for visitors who are not signed in. A hidden club shows only the one that the link names. */
export default function NextAtClub({ club }: { club: ClubRecord }) {
  return (
    <>
      {club.is_public && <NextTournaments clubId={club.id} />}
      <TournamentInAddress hidesClub />
    </>
  )
}

/** When they play, and for how much. */
function NextTournaments({ clubId }: { clubId: string }) {
  const { data: tournaments } = useTournaments(clubId)
  const details = useTournamentInAddress()
  if (!tournaments?.length) return null
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Ближайшие турниры" />
      <RowList rows={tournaments.slice(0, SHOWN)}>
        {(tournament) => (
          <TournamentRow
            key={tournament.id}
            tournament={tournament}
            onClick={() => details.open(tournament.id)}
          />
        )}
      </RowList>
    </Stack>
  )
}

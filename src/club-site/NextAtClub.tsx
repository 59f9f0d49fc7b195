import { Stack } from '@mantine/core'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentInAddress } from '@/tournament/schedule/TournamentInAddress.tsx'
import { TournamentRow } from '@/tournament/schedule/TournamentRow.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'

const SHOWN = 3

/** What a stranger asks before he comes in; of a hidden club only what the link that brought him names. */
export default function NextAtClub({ club }: { club: ClubRecord }) {
  return (
    <>
      {club.is_public && <NextTournaments clubId={club.id} />}
      <TournamentInAddress hidesClub />
    </>
  )
}

/** When they play, for how much, and where. */
function NextTournaments({ clubId }: { clubId: string }) {
  const { data: tournaments } = useTournaments(clubId)
  const details = useTournamentInAddress()
  if (!tournaments?.length) return null
  const address = tournaments[0]?.club?.address
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Ближайшие турниры" caption={address && <ClubAddress address={address} />} />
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

import { Stack } from '@mantine/core'
import { ClubAddress } from '@/club/ClubAddress.tsx'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentInAddress } from '@/tournament/schedule/TournamentInAddress.tsx'
import { TournamentRow } from '@/tournament/schedule/TournamentRow.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'

const SHOWN = 3

/** What a stranger asks before he comes in: when they play, for how much, and where. */
export default function NextAtClub({ clubId }: { clubId: string }) {
  const { data: tournaments } = useTournaments(clubId)
  const details = useTournamentInAddress()
  const next = tournaments?.slice(0, SHOWN) ?? []
  const address = next[0]?.club?.address
  return (
    <>
      {next.length > 0 && (
        <Stack component="section" gap="md">
          <SectionHeading title="Ближайшие турниры" caption={address && <ClubAddress address={address} />} />
          <RowList rows={next}>
            {(tournament) => (
              <TournamentRow
                key={tournament.id}
                tournament={tournament}
                onClick={() => details.open(tournament.id)}
              />
            )}
          </RowList>
        </Stack>
      )}
      <TournamentInAddress />
    </>
  )
}

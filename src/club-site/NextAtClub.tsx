/*
 * Shows the first few of a club's tournaments, and a click on a row opens its details through the
 * address.
 */
import { Stack } from '@mantine/core'
import { TournamentRow } from '@/tournament/schedule/cards/TournamentRow.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'

/**
 * Counts from the front of the list as useTournaments returns it: nothing is sorted or filtered
 * here.
 */
const SHOWN = 3

/** When they play next, and for how much: for visitors who are not signed in. */
export default function NextAtClub({ clubId }: { clubId: string }) {
  const { data: tournaments } = useTournaments(clubId)
  const details = useTournamentInAddress()
  // Covers loading, a failed request and an empty schedule alike, so the heading never stands
  // alone.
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

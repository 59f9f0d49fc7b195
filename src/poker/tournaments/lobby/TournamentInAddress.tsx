/*
 * Opens a dialog for the tournament whose id stands in the address. The id is first looked up
 * among the online tournaments; a null answer hands it to LiveTournament, which asks the schedule
 * instead. Closing goes through the same address hook that supplied the id.
 */
import { isUuid } from '@/core/sign-in/club-context.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { useLinkedTournament } from '@/tournament/schedule/queries.ts'
import { TournamentDetailsDialog } from '@/tournament/schedule/TournamentDetailsDialog.tsx'
import { useLast } from '@/ui/use-dialog.ts'
import { useOnlineTournament } from '../queries.ts'
import { OnlineTournamentLobbyDialog } from './OnlineTournamentLobbyDialog.tsx'
import type { SatelliteSteps } from './use-satellites.ts'

/** The tournament whose details are open over the lobby. */
export const useOpenTournament = () => useInAddress('tournament')

interface TournamentInAddressProps {
  playerId: string
  steps: SatelliteSteps
}

export function TournamentInAddress(props: TournamentInAddressProps) {
  const { value, close } = useOpenTournament()
  // Anything but a UUID counts as no tournament. What the dialog shows follows this id, while its
  // being open follows the address value, so the two can differ during closing.
  const shown = useLast(isUuid(value) ? value : null)
  // Stands before the early return because hooks can't be skipped, hence the fallback for a
  // missing id.
  const { data: found } = useOnlineTournament(shown ?? '')
  if (!shown) return null
  const dialog = { open: value !== null, onClose: close }
  // The clock in a club's hall leads here with its own tournament.
  return found === null ? (
    <LiveTournament id={shown} {...dialog} />
  ) : (
    <OnlineTournamentLobbyDialog tournamentId={shown} {...props} {...dialog} />
  )
}

function LiveTournament({ id, open, onClose }: { id: string; open: boolean; onClose: () => void }) {
  // Undefined means there is no answer yet, and nothing is drawn. Null is an answer without a
  // tournament: the dialog still opens, but gets undefined.
  const { data: tournament } = useLinkedTournament(id)
  return (
    tournament !== undefined && (
      <TournamentDetailsDialog tournament={tournament ?? undefined} opened={open} onClose={onClose} />
    )
  )
}

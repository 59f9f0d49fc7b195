/*
 * Opens the dialog for the tournament in the address, online or live. Cards and rows set the id
 * through useOpenTournament, and this component reads it back and chooses the dialog by what the
 * online query finds.
 */
import { isUuid } from '@/core/is-uuid.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { LinkedTournament } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { useOnlineTournament } from '../../queries.ts'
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
  const shown = useLast(isUuid(value) ? value : null)
  const { data: found } = useOnlineTournament(shown ?? '')
  // Remembers that this id was found online. If the tournament later reads as null, the online
  // dialog stays and says that it is gone, instead of giving way to the live one.
  const online = useLast(found?.id ?? null)
  if (!shown) return null
  const isOpen = value !== null
  // The QR code on a club's clock leads here, too, with a live tournament.
  return found === null && online !== shown ? (
    <LinkedTournament id={shown} opened={isOpen} onClose={close} />
  ) : (
    <OnlineTournamentLobbyDialog tournamentId={shown} {...props} open={isOpen} onClose={close} />
  )
}

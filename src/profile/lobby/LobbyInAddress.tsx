import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'

/** Fetched with the first press. */
const PlayerTournamentLobby = optional(
  async () => (await import('./PlayerTournamentLobby.tsx')).PlayerTournamentLobby,
)

/** The lobby of the tournament that stands in the address, over whichever page it was opened from. */
export function LobbyInAddress({ playerId }: { playerId: string }) {
  const { value, close } = useInAddress('lobby')
  return (
    <OnceOpen isOpen={value !== null} onClose={close}>
      <PlayerTournamentLobby playerId={playerId} tournamentId={value} onClose={close} />
    </OnceOpen>
  )
}

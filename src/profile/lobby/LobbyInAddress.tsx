import { lazy, Suspense } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { useLast } from '@/ui/dialogs/use-dialog.ts'

/** Fetched with the first press. */
const PlayerTournamentLobby = lazy(() =>
  import('./PlayerTournamentLobby.tsx').then((module) => ({ default: module.PlayerTournamentLobby })),
)

/** The lobby of the tournament that stands in the address, over whichever page it was opened from. */
export function LobbyInAddress({ playerId }: { playerId: string }) {
  const { value, close } = useInAddress('lobby')
  if (!useLast(value)) return null
  return (
    <Suspense>
      <PlayerTournamentLobby playerId={playerId} tournamentId={value} onClose={close} />
    </Suspense>
  )
}

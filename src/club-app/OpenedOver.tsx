import { lazy, Suspense } from 'react'
import { PlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import { useLast } from '@/ui/use-dialog.ts'
import type { ClubAppScope } from './tabs.ts'

const TournamentDetailsDialog = lazy(() =>
  import('@/tournament/schedule/TournamentDetailsDialog.tsx').then((module) => ({
    default: module.TournamentDetailsDialog,
  })),
)

/** What the address opens over any tab: a tournament, a player. */
export function OpenedOver({ club }: Pick<ClubAppScope, 'club'>) {
  const { data: tournaments } = useTournaments(club?.id)
  const { value, close } = useTournamentInAddress()
  const shown = useLast(value)
  return (
    <>
      {shown && (
        <Suspense>
          <TournamentDetailsDialog
            tournament={tournaments?.find(({ id }) => id === shown)}
            opened={value !== null}
            onClose={close}
          />
        </Suspense>
      )}
      <PlayerInAddress />
    </>
  )
}

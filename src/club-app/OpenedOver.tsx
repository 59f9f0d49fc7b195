import { PlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentDetailsDialog } from '@/tournament/schedule/TournamentDetailsDialog.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/tournament-address.ts'
import type { ClubAppScope } from './tabs.ts'

/** What the address opens over any tab: a tournament, a player. */
export function OpenedOver({ club }: Pick<ClubAppScope, 'club'>) {
  const { data: tournaments } = useTournaments(club?.id)
  const { value, close } = useTournamentInAddress()
  return (
    <>
      <TournamentDetailsDialog
        tournament={tournaments?.find(({ id }) => id === value)}
        opened={value !== null}
        onClose={close}
      />
      <PlayerInAddress />
    </>
  )
}

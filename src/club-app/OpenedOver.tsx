import { PlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { TournamentInAddress } from '@/tournament/schedule/TournamentInAddress.tsx'
import type { ClubAppScope } from './tabs.ts'

/** What the address opens over any tab: a tournament, a player. */
export function OpenedOver({ club }: Pick<ClubAppScope, 'club'>) {
  const { data: tournaments } = useTournaments(club?.id)
  return (
    <>
      <TournamentInAddress tournaments={tournaments} />
      <PlayerInAddress clubId={club?.id} />
    </>
  )
}

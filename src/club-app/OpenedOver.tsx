import { PlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { TournamentInAddress } from '@/tournament/schedule/details/TournamentInAddress.tsx'
import type { ClubAppScope } from './scope.ts'

/** What the address opens over any tab: a tournament, a player. */
export const OpenedOver = ({ club }: Pick<ClubAppScope, 'club'>) => (
  <>
    <TournamentInAddress hidesClub={Boolean(club)} />
    <PlayerInAddress clubId={club?.id} />
  </>
)

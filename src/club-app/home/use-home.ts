/*
 * Gathers the reads behind a start page into one object, along with the openers for a tournament
 * and a player. The board is read first because the viewer's own standing is worked out with it.
 * Every entry is a hook call, so none may be made conditional.
 */
import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { useLatestResults } from '@/tournament/results/latest-results.ts'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { useCommunityFigures } from '../queries.ts'

/** What a start page tells of a club, or of all, and what opens over it. */
export function useHome(clubId: string | undefined, leaders: number) {
  // `leaders` limits just this read. Most other entries are reduced to their data, but
  // `tournaments` stays a whole query, since the pages hand it to QueryState.
  const { data: board, isLoading } = useLeaderboard({ clubId, limit: leaders })
  return {
    tournaments: useTournaments(clubId),
    latest: useLatestResults(clubId).data,
    figures: useCommunityFigures(clubId).data,
    board,
    isBoardLoading: isLoading,
    own: useOwnStanding(clubId, board),
    tournament: useTournamentInAddress(),
    player: usePlayerInAddress(),
  }
}

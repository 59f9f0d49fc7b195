import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import type { RankedPlayer } from '@/player/ranked-player.ts'

interface RatedRow extends RankedPlayer {
  /** Won or lost in the club's tournaments of the last 30 days. */
  change: number
}

export interface ClubRatingRow extends RatedRow {
  /** In per cent. */
  winRate: number
  rank: number
}

async function readRating(clubId: string): Promise<ClubRatingRow[]> {
  const rows = await readAllRows(() =>
    backendClient
      .rpc('get_club_leaderboard', { p_clan_id: clubId })
      .order('elo_rating', { ascending: false })
      .order('id'),
  )
  return (rows as RatedRow[]).map((row, index) => ({
    ...row,
    winRate: Math.round((100 * row.wins) / row.games_played),
    rank: index + 1,
  }))
}

/** Everybody who has played in the club, the best first. */
export const useClubRating = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club-rating', clubId],
    queryFn: () => readRating(clubId),
    follows: `club:${clubId}:rating`,
    gatherMs: 1000,
  })

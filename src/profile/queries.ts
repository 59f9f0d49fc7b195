import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { STARTING_RATING } from '@/player/ratings.ts'

/** With a club, only what happened in its tournaments. */
interface Scope {
  clubId?: string
  /** How many results, the newest first. */
  limit?: number
}

const PROFILE_RESULTS = 20

async function readResults(playerId: string, { clubId, limit }: Scope, isPortal: boolean) {
  const rows = await unwrap(
    backendClient.rpc('get_player_results', {
      p_player_id: playerId,
      p_clan_id: clubId,
      p_limit: limit,
      p_public_only: isPortal,
    }),
  )
  return rows.map((row) => ({
    ...row,
    id: row.id ?? '',
    created_at: row.created_at ?? '',
    tournament_name: row.tournament_name ?? 'Турнир',
    elo_change: row.elo_change ?? 0,
    /** In the club, or over all clubs. */
    elo_before: row.overall_before ?? row.elo_before ?? STARTING_RATING,
    elo_after: row.overall_after ?? row.elo_after ?? STARTING_RATING,
    knockouts_count: row.knockouts_count ?? 0,
    knockout_bounty_earned: row.knockout_bounty_earned ?? 0,
  }))
}

/** One finished tournament of a player. */
export type ProfileResult = Awaited<ReturnType<typeof readResults>>[number]

async function readSummary(playerId: string, clubId: string | undefined, isPortal: boolean) {
  const [sums] = await unwrap(
    backendClient.rpc('get_player_summary', {
      p_player_id: playerId,
      p_clan_id: clubId,
      p_public_only: isPortal,
    }),
  )
  return {
    results: sums?.results ?? 0,
    topThree: sums?.top_three ?? 0,
    bestPlace: sums?.best_place ?? null,
    averagePlace: sums?.average_place ?? null,
    averageChange: sums?.average_change ?? 0,
    bestGain: sums?.best_gain ?? 0,
    totalChange: sums?.total_change ?? 0,
    winStreak: sums?.win_streak ?? 0,
    knockouts: sums?.knockouts ?? 0,
    /** His place in the ranking over all clubs. */
    globalRank: sums?.global_rank ?? undefined,
  }
}

/** What all results of a player come to, however many there are. */
export type PlayerSummary = Awaited<ReturnType<typeof readSummary>>

/** A player's newest results, and what all of them come to. Every profile and every achievement reads this. */
export function usePlayerHistory(playerId: string, { clubId, limit = PROFILE_RESULTS }: Scope = {}) {
  const isPortal = useSite().mode === 'aggregator'
  return useLiveQuery({
    queryKey: ['player-history', playerId, clubId, limit],
    async queryFn() {
      const [results, summary] = await Promise.all([
        readResults(playerId, { clubId, limit }, isPortal),
        readSummary(playerId, clubId, isPortal),
      ])
      return { results, summary }
    },
    follows: `player:${playerId}:results`,
  })
}

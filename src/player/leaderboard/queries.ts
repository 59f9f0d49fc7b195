import { keepPreviousData } from '@tanstack/react-query'
import { readFirstRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type RatingPeriod, startOfPeriod } from './periods.ts'

/** Screens that ask for this many share one reading with the ranking. */
export const LEADERBOARD_PAGE = 50

interface LeaderboardOptions {
  /** The club whose ranking it is; without one it is that of all players, on the portal over its public clubs. */
  clubId?: string
  /** Tells what each has gained since then. */
  period?: RatingPeriod
  sought?: string
  /** How many from the top. */
  limit?: number
}

async function readLeaderboard(options: LeaderboardOptions, isPortal: boolean) {
  const { clubId, period = 'all', sought = '', limit = LEADERBOARD_PAGE } = options
  const rows = await readFirstRows(limit, 200, (part) =>
    unwrap(
      backendClient.rpc('get_leaderboard', {
        p_clan_id: clubId,
        p_public_only: isPortal && !clubId,
        p_since: startOfPeriod(period, new Date(backendNow()))?.toISOString(),
        p_sought: sought.trim(),
        ...part,
      }),
    ),
  )
  const [first] = rows
  return {
    players: rows.filter(({ is_listed }) => is_listed),
    /** Where the caller stands, also far below. */
    own: rows.find(({ is_own }) => is_own),
    found: first?.found ?? 0,
    ranked: first?.ranked ?? 0,
    games: first?.all_games ?? 0,
    bestRating: first?.best_rating ?? 0,
  }
}

export type Leaderboard = Awaited<ReturnType<typeof readLeaderboard>>

/** The best first. While another part is read, the rows stay. */
export function useLeaderboard(options: LeaderboardOptions = {}) {
  const { mode } = useSite()
  const { clubId, period = 'all', sought = '', limit = LEADERBOARD_PAGE } = options
  return useLiveQuery({
    queryKey: ['leaderboard', clubId ?? mode, period, sought, limit],
    queryFn: () => readLeaderboard({ ...options, limit }, mode === 'aggregator'),
    placeholderData: keepPreviousData,
    follows: clubId ? `club:${clubId}:rating` : 'players:all',
    gatherMs: 2000,
  })
}

/*
 * Counts tournaments, players and the past week's results on the backend and shows them with the
 * average rating. `countSystem` gathers the figures in one go, and `useQuery` keeps them under a
 * single key for the component.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend-client.ts'
import { unwrap } from '@/core/write.ts'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'

const WEEK_MS = 7 * 24 * 60 * 60 * 1000

/**
 * Asks for the exact number of rows without the rows themselves.
 */
const COUNT_ONLY = { count: 'exact', head: true } as const

/**
 * The request resolves even when it has failed, with the error in its answer; throwing it lets
 * `Promise.all` and the query see the failure.
 */
async function countOf(request: PromiseLike<{ count: number | null; error: unknown }>) {
  const { count, error } = await request
  if (error) throw error
  return count
}

async function countSystem() {
  const weekAgo = new Date(Date.now() - WEEK_MS).toISOString()
  // The three requests run side by side, and one failure fails the whole set, so no partial
  // figures appear.
  const [active, ratings, results] = await Promise.all([
    countOf(
      backendClient.from('tournaments').select('id', COUNT_ONLY).in('status', ['running', 'registration']),
    ),
    unwrap(backendClient.from('players').select('elo_rating')),
    countOf(backendClient.from('game_results').select('id', COUNT_ONLY).gte('created_at', weekAgo)),
  ])
  // Ratings of 1000 and 1201 give 2201 / 2 = 1100.5, shown as 1101; without players the average is
  // 0 instead of NaN.
  const sum = ratings.reduce((total, { elo_rating }) => total + elo_rating, 0)
  return {
    activeTournaments: active,
    totalPlayersInClub: ratings.length,
    weeklyGames: results,
    averageRating: ratings.length ? Math.round(sum / ratings.length) : 0,
  }
}

/** How busy the whole system is, as it was when the screen opened. */
export function SystemCounters() {
  const { data } = useQuery({
    queryKey: ['system-counters'],
    queryFn: countSystem,
    refetchOnWindowFocus: false,
  })
  if (!data) return null
  return (
    <Figures
      items={[
        ['Активные', formatNumber(data.activeTournaments)],
        ['Игроков', formatNumber(data.totalPlayersInClub)],
        ['За неделю', formatNumber(data.weeklyGames)],
        ['Ср. рейтинг', formatNumber(data.averageRating)],
      ]}
    />
  )
}

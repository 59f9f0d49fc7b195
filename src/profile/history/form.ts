import { sum } from '@/core/sum.ts'

interface Played {
  position: number | null
}

interface Rated {
  elo_change: number
  elo_before: number | null
  elo_after: number | null
}

const isPrizePlace = ({ position }: Played) => position !== null && position <= 3

/** Prizes won one after another, up to the newest result. Newest first, as everywhere here. */
export function getPrizeStreak(results: readonly Played[]): number {
  const end = results.findIndex((result) => !isPrizePlace(result))
  return end < 0 ? results.length : end
}

export const getPointsWon = (results: readonly Rated[]) =>
  sum(results.map(({ elo_change }) => Math.max(0, elo_change)))

/** How the rating has moved from before the oldest of the results until after the newest. */
export const getRatingChange = (results: readonly Rated[]) =>
  (results[0]?.elo_after ?? 0) - (results.at(-1)?.elo_before ?? 0)

/** Per cent of the tournaments that were won. */
export const getWinRate = ({ gamesPlayed, wins }: { gamesPlayed: number; wins: number }) =>
  gamesPlayed ? Math.round((100 * wins) / gamesPlayed) : 0

const DAY_MS = 86_400_000

/** Whole days since then, but never none. */
export const getDaysInSystem = (createdAt: string, now: Date) =>
  Math.max(1, Math.floor((now.getTime() - new Date(createdAt).getTime()) / DAY_MS))

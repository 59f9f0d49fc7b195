interface Rated {
  elo_change: number
  created_at: string
}

/**
 * Gives each result the overall rating before and after it, told back from what it is today. What is stored with
 * a result is the rating in the club that held the tournament: over several clubs it would jump.
 * Newest first.
 */
export function tellRatings<Result extends Rated>(results: readonly Result[], rating: number) {
  let elo_before = rating
  return results.map((result) => {
    const elo_after = elo_before
    elo_before -= result.elo_change
    return { ...result, elo_before, elo_after }
  })
}

const dayLabel = (date: string) => {
  const day = new Date(date)
  return `${day.getDate()}.${day.getMonth() + 1}`
}

/** The points of a line from before the oldest result until today. */
export function buildRatingHistory(results: readonly Rated[], rating: number) {
  const oldestFirst = tellRatings(results, rating).toReversed()
  return [
    ...oldestFirst.slice(0, 1).map(({ elo_before }) => ({ label: 'Start', rating: elo_before })),
    ...oldestFirst.map(({ elo_after, created_at }) => ({ label: dayLabel(created_at), rating: elo_after })),
  ]
}

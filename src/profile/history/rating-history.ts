interface Rated {
  elo_change: number
  created_at: string
  /** The rating over all clubs; none in one club's own history. */
  overall_before?: number | null
  overall_after?: number | null
}

/**
 * Gives each result the shown rating before and after it. What is stored with a result is the rating in the club that
 * held the tournament: over several clubs it would jump. So it is told back from what it is today, unless the result
 * brings along the one over all clubs, of which only the best results are a part.
 * Newest first.
 */
export function tellRatings<Result extends Rated>(results: readonly Result[], rating: number) {
  let elo_before = rating
  return results.map((result) => {
    const elo_after = result.overall_after ?? elo_before
    elo_before = result.overall_before ?? elo_after - result.elo_change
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
  const latest = oldestFirst.at(-1)?.elo_after ?? rating
  return [
    ...oldestFirst.slice(0, 1).map(({ elo_before }) => ({ label: 'Start', rating: elo_before })),
    ...oldestFirst.map(({ elo_after, created_at }) => ({ label: dayLabel(created_at), rating: elo_after })),
    // Older results count for less.
    ...(latest === rating ? [] : [{ label: 'Сегодня', rating }]),
  ]
}

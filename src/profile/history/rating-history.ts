interface Rated {
  elo_before: number
  elo_after: number
  created_at: string
}

const dayLabel = (date: string) => {
  const day = new Date(date)
  return `${day.getDate()}.${day.getMonth() + 1}`
}

/** The points of a line from before the oldest result until today. Results come newest first. */
export function buildRatingHistory(results: readonly Rated[], rating: number) {
  const [latest] = results
  const oldest = results.at(-1)
  if (!latest || !oldest) return []
  return [
    { label: 'Start', rating: oldest.elo_before },
    ...results
      .toReversed()
      .map(({ elo_after, created_at }) => ({ label: dayLabel(created_at), rating: elo_after })),
    // An online prize or a correction has followed.
    ...(latest.elo_after === rating ? [] : [{ label: 'Сегодня', rating }]),
  ]
}

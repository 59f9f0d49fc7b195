interface Rated {
  elo_change: number
  created_at: string
}

const dayLabel = (date: string) => {
  const day = new Date(date)
  return `${day.getDate()}.${day.getMonth() + 1}`
}

/** The rating after each result, told back from what it is today: corrections in between don't break the line. */
export function buildRatingHistory(results: readonly Rated[], rating: number) {
  if (!results.length) return []
  const oldestFirst = results.toSorted((a, b) => a.created_at.localeCompare(b.created_at))
  let value = rating - oldestFirst.reduce((sum, { elo_change }) => sum + elo_change, 0)
  return [
    { label: 'Start', rating: value },
    ...oldestFirst.map(({ elo_change, created_at }) => {
      value += elo_change
      return { label: dayLabel(created_at), rating: value }
    }),
  ]
}

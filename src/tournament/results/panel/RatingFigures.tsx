/*
 * Sums up the panel's top players and recent results in three figures, averaging the rating over
 * the listed players only.
 */
import { sum } from '@/core/sum.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useRecentResults, useTopPlayers } from '../queries.ts'

/** Of the players and games that the other parts of the panel list. */
export function RatingFigures() {
  // Its own loading isn't waited for: the games read 0 until it has data. The divisor of at least
  // 1 keeps an average of nobody from being NaN.
  const recent = useRecentResults()
  return (
    <QueryState query={useTopPlayers()}>
      {(players) => (
        <Figures
          items={[
            ['Активных игроков', players.length],
            ['Сыгранных игр', recent.data?.length ?? 0],
            ['Средний RPS', formatNumber(sum(players.map((one) => one.elo_rating)) / (players.length || 1))],
          ]}
        />
      )}
    </QueryState>
  )
}

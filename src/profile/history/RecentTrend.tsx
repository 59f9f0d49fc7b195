/*
 * Shows a rating beside its net change over the given results, above a sparkline that runs from
 * the oldest of them to the newest.
 */
import { Sparkline } from '@/ui/charts/Sparkline.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, GAMES } from '@/ui/text/format.ts'
import classes from '../Profile.module.css'
import type { ProfileResult } from '../queries.ts'
import { getRatingChange } from './form.ts'

/** The rating and the way that led to it, for a glance. */
export function RecentTrend({ rating, results }: { rating: number; results: ProfileResult[] }) {
  // Newest elo_after minus oldest elo_before: 1000 → 1050 → 1030 gives 30. An empty list gives 0,
  // and a 0 hides the change.
  const change = getRatingChange(results)
  return (
    <Card
      title="Динамика рейтинга"
      actions={
        <strong className="figures">
          {formatNumber(rating)} {change !== 0 && <PointsChange points={change} />}
        </strong>
      }
    >
      <Sparkline
        values={results.map(({ elo_after }) => elo_after ?? 0).toReversed()}
        label="Динамика рейтинга"
      />
      <p className={classes.ends}>
        <span>{counted(results.length, GAMES)} назад</span>
        <span>Сейчас</span>
      </p>
    </Card>
  )
}

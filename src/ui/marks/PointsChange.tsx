/*
 * Shows a change of points beside an icon that follows its sign.
 */
import { Minus, TrendingDown, TrendingUp } from 'lucide-react'
import { formatSigned } from '@/ui/text/format.ts'
import classes from './PointsChange.module.css'

/** Points won or lost, with their sign. */
export function PointsChange({ points }: { points: number | null }) {
  // Null counts as 0, so it gets the `Minus` icon and a `data-trend` of 0.
  const change = points ?? 0
  const Trend = change > 0 ? TrendingUp : change < 0 ? TrendingDown : Minus
  return (
    <span className={classes.change} data-trend={Math.sign(change)}>
      <Trend size={16} aria-hidden />
      {formatSigned(change)}
    </span>
  )
}

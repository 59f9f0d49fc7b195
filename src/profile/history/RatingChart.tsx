import { type CSSProperties, type PointerEvent, useState } from 'react'
import { Sparkline } from '@/ui/charts/Sparkline.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './RatingChart.module.css'

interface RatingChartProps {
  /** At least two. */
  points: { label: string; rating: number }[]
  unit: string
  /** Only the line, for a glance. */
  isLow?: boolean
}

/** How a rating has moved. Whoever points at a place of the line reads what it was there. */
export function RatingChart({ points, unit, isLow }: RatingChartProps) {
  const [pointed, setPointed] = useState<number>()
  const last = points.length - 1
  const ratings = points.map(({ rating }) => rating)
  const lowest = Math.min(...ratings)
  const highest = Math.max(...ratings)
  const shown = pointed === undefined ? undefined : points[pointed]

  function pointAt({ currentTarget, clientX }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect()
    setPointed(Math.min(last, Math.max(0, Math.round(((clientX - left) / width) * last))))
  }

  return (
    <figure className={classes.chart} data-low={isLow}>
      <div
        className={classes.line}
        onPointerDown={pointAt}
        onPointerMove={pointAt}
        onPointerLeave={() => setPointed(undefined)}
      >
        <Sparkline
          values={ratings}
          label={`Рейтинг от ${formatNumber(lowest)} до ${formatNumber(highest)} ${unit}, сейчас ${formatNumber(ratings[last])}`}
        />
        {shown && (
          <p
            className={classes.pointed}
            data-right={(pointed ?? 0) > last / 2}
            data-above={shown.rating < (lowest + highest) / 2}
            style={{ '--place': `${((pointed ?? 0) / last) * 100}%` } as CSSProperties}
          >
            <span>{shown.label}</span>
            <strong className="figures">
              {formatNumber(shown.rating)} {unit}
            </strong>
          </p>
        )}
      </div>
      {!isLow && (
        <figcaption className={classes.ends}>
          <span>{points[0]?.label}</span>
          <span className="figures">
            {formatNumber(lowest)} – {formatNumber(highest)} {unit}
          </span>
          <span>{points[last]?.label}</span>
        </figcaption>
      )}
    </figure>
  )
}

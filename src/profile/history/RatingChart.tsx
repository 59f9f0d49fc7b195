import { type CSSProperties, type PointerEvent, useState } from 'react'
import { findTicks, spread } from '@/ui/charts/line.ts'
import { depthOf, Sparkline } from '@/ui/charts/Sparkline.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './RatingChart.module.css'

interface RatingChartProps {
  points: { label: string; rating: number }[]
  unit: string
  /** With a grid, ratings at its side, labels below, and a dot for each point. */
  hasAxes?: boolean
  /** Only the line, for a glance. */
  isLow?: boolean
}

/** As many labels as a phone has room for. */
const MOST_LABELS = 5
/** Above and below a rating that hasn't moved, whose line lies in the middle then. */
const ROOM = 20
/** More dots would cover the line. */
const MOST_DOTS = 40

const percent = (share: number) => `${100 * share}%`

/** How a rating has moved. Whoever points at a place of the line reads what it was there. */
export function RatingChart({ points, unit, hasAxes, isLow }: RatingChartProps) {
  const [pointed, setPointed] = useState<number>()
  const last = points.length - 1
  const ratings = points.map(({ rating }) => rating)
  const lowest = Math.min(...ratings)
  const highest = Math.max(...ratings)
  const room = lowest === highest ? ROOM : 0
  const ticks = hasAxes ? findTicks(lowest - room, highest + room) : []
  const range = [ticks[0] ?? lowest, ticks.at(-1) ?? highest] as const
  const placeOf = (index: number) => (last ? index / last : 0.5)
  const shown = pointed === undefined ? undefined : points[pointed]

  function pointAt({ currentTarget, clientX }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect()
    setPointed(Math.min(last, Math.max(0, Math.round(((clientX - left) / width) * last))))
  }

  return (
    <figure className={classes.chart} data-low={isLow} data-axes={hasAxes}>
      <div
        className={classes.line}
        onPointerDown={pointAt}
        onPointerMove={pointAt}
        onPointerLeave={() => setPointed(undefined)}
      >
        {ticks.map((tick) => (
          <span
            key={tick}
            className={classes.tick}
            style={{ top: percent(depthOf(tick, range)) }}
            aria-hidden
          >
            {formatNumber(tick)}
          </span>
        ))}
        <Sparkline
          values={ratings}
          range={range}
          label={`Рейтинг от ${formatNumber(lowest)} до ${formatNumber(highest)} ${unit}, сейчас ${formatNumber(ratings[last])}`}
        />
        {hasAxes &&
          points.length <= MOST_DOTS &&
          ratings.map((rating, index) => (
            <i
              // biome-ignore lint/suspicious/noArrayIndexKey: a point is its place
              key={index}
              className={classes.dot}
              style={{ left: percent(placeOf(index)), top: percent(depthOf(rating, range)) }}
            />
          ))}
        {shown && (
          <p
            className={classes.pointed}
            data-right={(pointed ?? 0) > last / 2}
            data-above={shown.rating < (lowest + highest) / 2}
            style={{ '--place': percent(placeOf(pointed ?? 0)) } as CSSProperties}
          >
            <span>{shown.label}</span>
            <strong className="figures">
              {formatNumber(shown.rating)} {unit}
            </strong>
          </p>
        )}
      </div>
      {hasAxes ? (
        <figcaption className={classes.labels}>
          {spread(last, MOST_LABELS).map((index) => (
            <span key={index} style={{ left: percent(placeOf(index)) }}>
              {points[index]?.label}
            </span>
          ))}
        </figcaption>
      ) : (
        !isLow && (
          <figcaption className={classes.ends}>
            <span>{points[0]?.label}</span>
            <span className="figures">
              {formatNumber(lowest)} – {formatNumber(highest)} {unit}
            </span>
            <span>{points[last]?.label}</span>
          </figcaption>
        )
      )}
    </figure>
  )
}

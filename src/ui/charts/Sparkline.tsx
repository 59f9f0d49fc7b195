import { drawSmooth } from './line.ts'
import classes from './Sparkline.module.css'

const WIDTH = 100
const HEIGHT = 30

type Range = readonly [lowest: number, highest: number]

/** How far below the upper edge a value lies, of 1. The line doesn't touch the edges. */
export const depthOf = (value: number, [lowest, highest]: Range) =>
  (HEIGHT - 1 - ((HEIGHT - 2) * (value - lowest)) / (highest - lowest || 1)) / HEIGHT

interface SparklineProps {
  values: readonly number[]
  label: string
  /** What its height stands for, if not for the range of the values. */
  range?: Range
}

/** A line through the values, for a glance. */
export function Sparkline({
  values,
  label,
  range = [Math.min(...values), Math.max(...values)],
}: SparklineProps) {
  const last = values.length - 1
  const line = drawSmooth(
    values.map((value, index) => [
      last ? (WIDTH * index) / last : WIDTH / 2,
      +(HEIGHT * depthOf(value, range)).toFixed(2),
    ]),
  )
  return (
    <svg
      className={classes.line}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      role="img"
      aria-label={label}
    >
      {last > 0 && <path className={classes.area} d={`${line}V${HEIGHT}H0Z`} />}
      <path className={classes.stroke} d={line} />
    </svg>
  )
}

import classes from './Sparkline.module.css'

const WIDTH = 100
const HEIGHT = 30

/** A line through the values, for a glance; there are at least two. */
export function Sparkline({ values, label }: { values: number[]; label: string }) {
  const lowest = Math.min(...values)
  const range = Math.max(...values) - lowest || 1
  const line = values
    .map((value, index) => {
      const x = (WIDTH * index) / (values.length - 1)
      return `${x.toFixed(1)},${(HEIGHT - 1 - ((HEIGHT - 2) * (value - lowest)) / range).toFixed(1)}`
    })
    .join(' ')
  return (
    <svg
      className={classes.line}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      role="img"
      aria-label={label}
    >
      <polygon points={`0,${HEIGHT} ${line} ${WIDTH},${HEIGHT}`} />
      <polyline points={line} />
    </svg>
  )
}

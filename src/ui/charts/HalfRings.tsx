import classes from './HalfRings.module.css'

interface HalfRingsProps {
  /** Each so many per cent of a half ring of its own, from the outermost inwards. */
  parts: readonly { name: string; value: number; color: string }[]
}

const THICKNESS = 14
const GAP = 6

/** How full a few things are, at a glance. */
export const HalfRings = ({ parts }: HalfRingsProps) => (
  <figure className={classes.rings}>
    <svg viewBox="0 0 200 100" aria-hidden strokeWidth={THICKNESS}>
      {parts.map(({ name, value, color }, index) => {
        const radius = 100 - THICKNESS / 2 - index * (THICKNESS + GAP)
        const arc = `M ${100 - radius} 100 A ${radius} ${radius} 0 0 1 ${100 + radius} 100`
        return (
          <g key={name}>
            <title>{`${name}: ${value}%`}</title>
            <path d={arc} />
            <path d={arc} pathLength={100} strokeDasharray={`${value} 100`} style={{ stroke: color }} />
          </g>
        )
      })}
    </svg>
    <ul>
      {parts.map(({ name, value, color }) => (
        <li key={name}>
          <i style={{ background: color }} />
          {name}: {value}%
        </li>
      ))}
    </ul>
  </figure>
)

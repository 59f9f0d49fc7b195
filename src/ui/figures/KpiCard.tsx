import type { LucideIcon } from 'lucide-react'
import { LiveDot } from '../marks/LiveDot.tsx'
import { PressArea } from '../surfaces/PressArea.tsx'
import { formatNumber } from '../text/format.ts'
import classes from './KpiCard.module.css'

export interface KpiCardProps {
  icon: LucideIcon
  label: string
  value: number
  /** All of them, where `value` is a part. */
  of?: number
  caption?: string
  accent?: 'primary' | 'blue' | 'amber' | 'emerald'
  /** What is going on right now. */
  trend?: string | false
  /** By how much it has grown lately. */
  growth?: string
  /** Drawn as a small line; one point alone is none. */
  points?: readonly number[]
  onClick?: () => void
}

/** One large figure; a press leads to where it comes from. */
export function KpiCard(props: KpiCardProps) {
  const { icon: Icon, label, value, of: all, caption, accent = 'primary', trend, growth, points = [] } = props
  return (
    <article className={classes.card} data-accent={accent}>
      <header>
        <span className={classes.icon}>
          <Icon size={20} aria-hidden />
        </span>
        {trend && (
          <span className={classes.trend}>
            <LiveDot /> {trend}
          </span>
        )}
        {growth && <span className={classes.trend}>{growth}</span>}
        {points.length > 1 && <Sparkline points={points} />}
      </header>
      <strong className="display">
        {formatNumber(value)}
        {all ? `/${formatNumber(all)}` : ''}
      </strong>
      <span className={classes.label}>
        <PressArea onClick={props.onClick}>{label}</PressArea>
        {caption && <small> · {caption}</small>}
      </span>
    </article>
  )
}

const WIDTH = 60
const HEIGHT = 24

function Sparkline({ points }: { points: readonly number[] }) {
  const most = Math.max(1, ...points)
  const line = points.map(
    (value, index) => `${(index / (points.length - 1)) * WIDTH},${HEIGHT - (value / most) * HEIGHT}`,
  )
  return (
    <svg className={classes.line} viewBox={`0 -1 ${WIDTH} ${HEIGHT + 2}`} aria-hidden="true">
      <polyline points={line.join(' ')} />
    </svg>
  )
}

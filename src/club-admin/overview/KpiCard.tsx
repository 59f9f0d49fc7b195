/*
 * Draws a card with an icon, a formatted figure and a pressable label. KpiCard keeps no state: it
 * takes what it shows from its props and leaves out the trend and caption when they are empty. A
 * row of points goes on to Sparkline, which turns it into an SVG line.
 */
import type { LucideIcon } from 'lucide-react'
import { formatNumber } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { PressArea } from '@/ui/PressArea.tsx'
import classes from './KpiCard.module.css'

export interface KpiCardProps {
  icon: LucideIcon
  label: string
  value: number
  caption?: string
  accent?: 'primary' | 'blue' | 'amber' | 'emerald'
  /** What is going on right now. */
  trend?: string | false
  /** Drawn as a small line; one point alone is none. */
  points?: readonly number[]
  onClick?: () => void
}

/** One large figure of the club; a press leads to where it comes from. */
export function KpiCard(props: KpiCardProps) {
  const { icon: Icon, label, value, caption, accent = 'primary', trend, points = [], onClick } = props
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
        {points.length > 1 && <Sparkline points={points} />}
      </header>
      <strong className="display">{formatNumber(value)}</strong>
      <span className={classes.label}>
        <PressArea onClick={onClick}>{label}</PressArea>
        {caption && <small> · {caption}</small>}
      </span>
    </article>
  )
}

const WIDTH = 60
const HEIGHT = 24

function Sparkline({ points }: { points: readonly number[] }) {
  // The floor of 1 keeps a row of zeros from being divided by zero; such a row lies flat on the
  // bottom edge.
  const most = Math.max(1, ...points)
  // SVG counts y downwards, so values are taken off HEIGHT: 0, 5, 10 become 0,24 30,12 60,0. A
  // single point would divide by zero here, which the length check in KpiCard rules out.
  const line = points.map(
    (value, index) => `${(index / (points.length - 1)) * WIDTH},${HEIGHT - (value / most) * HEIGHT}`,
  )
  return (
    <svg className={classes.line} viewBox={`0 -1 ${WIDTH} ${HEIGHT + 2}`} aria-hidden="true">
      <polyline points={line.join(' ')} />
    </svg>
  )
}

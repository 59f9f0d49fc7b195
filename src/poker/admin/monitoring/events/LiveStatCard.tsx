/*
 * Renders one figure as a `dt` and `dd` pair, so its parent has to be a `dl`, as the grid in
 * LivePokerMonitorTab is.
 */
import { type LucideIcon, TrendingUp } from 'lucide-react'
import classes from './LiveStatCard.module.css'

interface LiveStatCardProps {
  icon: LucideIcon
  label: string
  value: string
  /**
   * Shows the arrow; the caller decides, no earlier value is compared.
   */
  isRising?: boolean
  suffix?: string
}

export const LiveStatCard = ({ icon: Icon, label, value, isRising, suffix }: LiveStatCardProps) => (
  <div className={classes.card}>
    <dt>
      <Icon size={18} aria-hidden />
      <span>{label}</span>
    </dt>
    <dd>
      {value}
      {suffix && <small>{suffix}</small>}
      {isRising && <TrendingUp size={18} aria-hidden className={classes.up} />}
    </dd>
  </div>
)

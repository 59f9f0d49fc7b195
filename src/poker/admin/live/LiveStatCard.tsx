/*
 * Shows one labelled figure as a term and its description, so the parent has to supply the
 * surrounding list element.
 */
import { type LucideIcon, TrendingDown, TrendingUp } from 'lucide-react'
import classes from './LiveStatCard.module.css'

interface LiveStatCardProps {
  icon: LucideIcon
  label: string
  value: string | number
  /**
   * 'neutral' draws no arrow, just as if the trend were left out.
   */
  trend?: 'up' | 'down' | 'neutral'
  suffix?: string
}

/**
 * The icon is renamed with a capital because JSX takes lowercase tags for HTML elements.
 */
export const LiveStatCard = ({ icon: Icon, label, value, trend, suffix }: LiveStatCardProps) => (
  <div className={classes.card}>
    <dt>
      <Icon size={18} aria-hidden />
      <span>{label}</span>
    </dt>
    <dd>
      {value}
      {suffix && <small>{suffix}</small>}
      {trend === 'up' && <TrendingUp size={18} aria-hidden className={classes.up} />}
      {trend === 'down' && <TrendingDown size={18} aria-hidden className={classes.down} />}
    </dd>
  </div>
)

import { getEarnedStatus, type StatusStats } from './player-statuses.ts'
import classes from './StatusBadge.module.css'

/** The rank that a player has earned, whatever he was given by hand. */
export function StatusBadge({ className = '', ...stats }: StatusStats & { className?: string }) {
  const { name, title, color } = getEarnedStatus(stats)
  return (
    <span className={`${classes.badge} ${className}`} data-colour={color} title={title}>
      {name}
    </span>
  )
}

import { getStatusProgress, type StatusStats } from './player-statuses.ts'
import classes from './StatusBadge.module.css'
import { StatusProgressBar } from './StatusProgressBar.tsx'

interface StatusBadgeProps extends Partial<Omit<StatusStats, 'rating'>> {
  rating: number
  size?: 'sm' | 'md' | 'lg'
  /** Also says how far it is to the next one. */
  showProgress?: boolean
  className?: string
}

/** The rank that a player has earned, whatever he was given by hand. */
export function StatusBadge(props: StatusBadgeProps) {
  const { rating, gamesPlayed = 0, wins = 0, size = 'md', showProgress, className = '' } = props
  const { current, next, progress } = getStatusProgress({ rating, gamesPlayed, wins })
  return (
    <span className={`${classes.around} ${className}`}>
      <span className={classes.badge} data-colour={current.color} data-size={size} title={current.title}>
        {current.name}
      </span>
      {showProgress && next && (
        <span className={classes.progress}>
          <span>До: {next.name}</span>
          <span>{Math.round(progress)}%</span>
          <StatusProgressBar value={progress} color={next.color} label={`До статуса ${next.name}`} />
        </span>
      )}
    </span>
  )
}

/*
 * Draws a track filled by the share of levels played, with marks along it and the count beside it.
 */
import classes from './LevelProgressBar.module.css'

const MOST_MARKS = 20

interface LevelProgressBarProps {
  /** Levels played, breaks not counted. */
  current: number
  total: number
}

/** How many of the levels have been played. */
export function LevelProgressBar({ current, total }: LevelProgressBarProps) {
  // Stands before the divisions by total: 0 of 0 would give a width of NaN%.
  if (total <= 0) return null
  // Numbered from 1, so a mark stands at the end of its level: of 12 levels the third is at 25%,
  // where the fill ends after 3 played.
  const marks = Array.from({ length: Math.min(total, MOST_MARKS) }, (_, index) => index + 1)
  return (
    <div className={classes.progress}>
      <div className={classes.track}>
        <div className={classes.filled} style={{ width: `${Math.min(current / total, 1) * 100}%` }} />
        {marks.map((level) => (
          <i
            key={level}
            data-played={level <= current || undefined}
            style={{ left: `${(level / total) * 100}%` }}
          />
        ))}
      </div>
      <span>
        {current}/{total}
      </span>
    </div>
  )
}

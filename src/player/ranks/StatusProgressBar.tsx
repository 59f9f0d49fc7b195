/*
 * Draws a filled bar and gives screen readers the same share, rounded.
 */
import classes from './StatusProgressBar.module.css'

interface StatusProgressBarProps {
  /** Per cent. */
  value: number
  /** One of the ranks' colours. */
  color: string
  label: string
}

/**
 * `value` sets the width unrounded and uncapped, so callers keep it between 0 and 100.
 */
export const StatusProgressBar = ({ value, color, label }: StatusProgressBarProps) => (
  <div
    className={classes.bar}
    data-colour={color}
    role="progressbar"
    aria-label={label}
    aria-valuemin={0}
    aria-valuemax={100}
    aria-valuenow={Math.round(value)}
  >
    <i style={{ width: `${value}%` }} />
  </div>
)

/*
 * Slides a strip to the left by the part of the level that has passed, so that what stays in view
 * is the time left.
 */
import { percentPassed } from '../../levels.ts'
import { useClock } from '../../use-clock.ts'
import { useLevel } from '../../use-level.ts'
import type { ExternalTimer } from '../external-timer.ts'
import classes from './TimeLeftBar.module.css'

/** The rest of the level, across the whole screen. */
export function TimeLeftBar({ timer }: { timer: ExternalTimer }) {
  const { length } = useLevel(timer)
  // At 25 the strip moves by -25% of its own width; a negative percentage is held at 0 below.
  const passed = useClock(timer, ({ currentTime }) => percentPassed(length, currentTime))
  return (
    <div className={classes.bar} aria-hidden>
      <div className={classes.left} style={{ translate: `${-Math.max(0, passed)}%` }}>
        <div className={classes.shimmer} />
      </div>
    </div>
  )
}

/*
 * Turns the seconds left into a bar that shrinks as the level passes.
 */
import { percentPassed } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import type { ExternalTimer } from './external-timer.ts'
import classes from './TimeLeftBar.module.css'

/** The rest of the level, across the whole screen. */
export function TimeLeftBar({ timer, length }: { timer: ExternalTimer; length: number }) {
  // With more time left than the length, -10 percent passed would make the bar 110% wide, hence
  // the cap at 100.
  const passed = useClock(timer, ({ currentTime }) => percentPassed(length, currentTime))
  return (
    <div className={classes.bar} aria-hidden>
      <div className={classes.left} style={{ width: `${Math.min(100, 100 - passed)}%` }} />
    </div>
  )
}

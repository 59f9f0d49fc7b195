/*
 * Draws the level's remaining time as a figure inside a ring, with the level's name above and a
 * status line below. Time, status and connection come from the clock's state, the level's length
 * from `useLevel`; ring and percentage are worked out from the same two numbers.
 */
import { isRunning } from '../clock.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { clockText, percentLeft, standingText } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import classes from './RingClock.module.css'
import { useUrgency } from './use-urgency.ts'

/** In percent. With exactly 100 a gap shows where the ring's ends meet. */
const FULL_CIRCLE = 100.2

/** The time left in the level, readable across a hall; the ring empties with it. */
export function RingClock({ clock }: { clock: RunningClock }) {
  const seconds = useClock(clock, (state) => state.currentTime)
  const isCounting = useClock(clock, ({ shown }) => isRunning(shown))
  const urgency = useUrgency(clock)
  const status = useClock(clock, ({ shown }) => shown.status)
  // A delayed change or a queued one means the hall may still show something else, so the warning
  // takes the place of the percentage.
  const isUnheard = useClock(clock, ({ ownChanges, queued }) => Boolean(ownChanges?.isDelayed || queued))
  const { number, isBreak, length } = useLevel(clock)
  const percent = percentLeft(length, seconds)
  // `pathLength` makes the ring 100 units long whatever its radius. With 25 percent left the
  // offset is 100.2 × 0.75 = 75.15, which leaves about a quarter drawn; with 0 it equals the whole
  // dash and nothing remains.
  return (
    <div className={classes.ring} data-urgency={urgency} data-counting={isCounting || undefined}>
      <svg viewBox="0 0 100 100" aria-hidden>
        <circle cx="50" cy="50" r="47" />
        <circle
          cx="50"
          cy="50"
          r="47"
          pathLength="100"
          strokeDasharray={FULL_CIRCLE}
          strokeDashoffset={FULL_CIRCLE * (1 - percent / 100)}
        />
      </svg>
      <div className={classes.face}>
        <strong key={number} className={classes.level}>
          {isBreak ? 'ПЕРЕРЫВ' : `Уровень ${number}`}
        </strong>
        <span className={`display ${classes.time}`} role="timer" aria-label="До конца уровня">
          {clockText(seconds)}
        </span>
        {isUnheard ? (
          <strong className={classes.unheard}>Нет связи: зал этого не видит</strong>
        ) : (
          <span className={`figures ${classes.percent}`}>
            {(urgency === 'paused' || urgency === 'over') && <strong>{standingText(status)}</strong>}
            {Math.round(percent)}%
          </span>
        )}
      </div>
    </div>
  )
}

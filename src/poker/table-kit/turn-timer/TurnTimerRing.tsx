import { useLayoutEffect, useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import classes from './TurnTimerRing.module.css'
import { isSameCountdown, type Turn } from './turn.ts'
import { useTimerPhase } from './use-timer-phase.ts'

const HALF_TURN = 'rotate(-180deg)'

/**
 * The time left, around the picture of whoever acts. Two halves of a ring turn out of sight, the left one first: the
 * browser does that by itself, while a circle drawn anew costs a slow phone half of its time. It isn't a style's
 * animation, since those stand still for whoever wants less motion.
 */
export function TurnTimerRing({ turn }: { turn: Turn }) {
  const [running, setRunning] = useState(turn)
  if (running !== turn && !isSameCountdown(running, turn)) setRunning(turn)
  const phase = useTimerPhase(running)
  const left = useRef<HTMLSpanElement>(null)
  const right = useRef<HTMLSpanElement>(null)

  useLayoutEffect(() => {
    const length = Math.max(0, running.length * 1000)
    const passed = Math.min(length, Math.max(0, length - (running.endsAt - backendNow())))
    const turns = [
      left.current?.animate(
        { transform: ['none', HALF_TURN, HALF_TURN] },
        { duration: length, fill: 'both' },
      ),
      right.current?.animate({ transform: ['none', 'none', HALF_TURN] }, { duration: length, fill: 'both' }),
    ]
    for (const half of turns) if (half) half.currentTime = passed
    return () => {
      for (const half of turns) half?.cancel()
    }
  }, [running])

  return (
    <span
      className={classes.ring}
      data-phase={phase}
      data-bank={running.isTimeBank || undefined}
      role="timer"
      aria-label="Время на ход"
    >
      <span className={classes.half} data-left>
        <span ref={left} />
      </span>
      <span className={classes.half}>
        <span ref={right} />
      </span>
    </span>
  )
}

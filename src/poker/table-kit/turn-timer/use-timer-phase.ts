/*
 * Gives a turn's colour as React state, set anew for each turn and then by one timer for each
 * limit still ahead.
 */
import { useEffect, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { getTimerPhase, TIMER_CONFIG, type TimerPhase, type Turn } from './turn.ts'

const secondsLeft = (turn: Turn) => (turn.endsAt - backendNow()) / 1000
const phaseOf = (turn: Turn) => getTimerPhase(secondsLeft(turn), turn.isTimeBank)

/** The colour of a turn's time: it changes twice, not with every second. */
export function useTimerPhase(turn: Turn): TimerPhase {
  const [phase, setPhase] = useState(() => phaseOf(turn))
  useEffect(() => {
    setPhase(phaseOf(turn))
    // With 12 s left the waits are 2 s and 7 s; a limit already passed gets no timer. The added
    // millisecond lets the callback read a time past the limit.
    const timers = Object.values(TIMER_CONFIG)
      .map((limit) => (secondsLeft(turn) - limit) * 1000)
      .filter((wait) => wait > 0)
      .map((wait) => setTimeout(() => setPhase(phaseOf(turn)), Math.ceil(wait) + 1))
    return () => timers.forEach(clearTimeout)
  }, [turn])
  return phase
}

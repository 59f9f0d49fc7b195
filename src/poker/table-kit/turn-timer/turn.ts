/** How long somebody has to act: his turn, or what he has saved up once that is over. */
export interface Turn {
  /** Milliseconds of the backend's time. */
  endsAt: number
  /** Of the whole turn, in seconds. */
  length: number
  isTimeBank?: boolean
}

/** Seconds of a turn until the server names another length. */
export const ACTION_TIME_SECONDS = 15

/** With so many seconds left the time turns yellow, then red. */
export const TIMER_CONFIG = { WARNING_SECONDS: 10, CRITICAL_SECONDS: 5 } as const

export type TimerPhase = 'green' | 'blue' | 'yellow' | 'red'

export function getTimerPhase(secondsLeft: number, isTimeBank = false): TimerPhase {
  if (secondsLeft <= TIMER_CONFIG.CRITICAL_SECONDS) return 'red'
  if (secondsLeft <= TIMER_CONFIG.WARNING_SECONDS) return 'yellow'
  return isTimeBank ? 'blue' : 'green'
}

const MOST_LATER_MS = 750
const MOST_EARLIER_MS = 1250

/** Whether a time that comes in only corrects the one that runs: by so little that the ring needn't jump. */
export function isSameCountdown(running: Turn, next: Turn): boolean {
  const later = next.endsAt - running.endsAt
  return (
    next.length === running.length &&
    Boolean(next.isTimeBank) === Boolean(running.isTimeBank) &&
    later <= MOST_LATER_MS &&
    later >= -MOST_EARLIER_MS
  )
}

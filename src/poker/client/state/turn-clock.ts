import type { Snapshot } from '../../protocol.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'

/**
 * How long the player to act still has, from the server's messages. They may come late and out of order, and the
 * server's clock may differ from this device's.
 */
export interface TurnClock {
  /** What everybody sees; the same object until it has to change. Null while nobody has to act. */
  turn: Turn | null
  hand: string | null
  phase: string
  seat: number | null
  /** Identifies the turn; another turn has another key. */
  key: string
  /** The latest start times received in this turn and in this hand. A message with an older one came late. */
  startedAt: number
  handStartedAt: number
}

export const NO_TURN: TurnClock = {
  turn: null,
  hand: null,
  phase: '',
  seat: null,
  key: '',
  startedAt: 0,
  handStartedAt: 0,
}

const CONFIGURED_SECONDS = 25
/** Clocks that differ by less count as equal, and a turn that began so recently as just begun. */
const EQUAL_MS = 1500
const LATE_STREET_MS = 5000
const OLDEST_START_MS = 120_000
const MOST_DRIFT_SECONDS = 2
const MOST_BACKWARDS_MS = 50

/** When the turn ends. Where its start time and its seconds left contradict each other, the seconds count. */
function findEnd(start: number, length: number, remaining: number | null, now: number): number | null {
  const byRemaining = remaining === null ? null : now + Math.max(0, remaining) * 1000
  const byStart = start > 0 ? start + length * 1000 : null
  const lead = start - now
  if (byRemaining !== null && byStart !== null) {
    const skew = now + Number(remaining) * 1000 - byStart
    return Math.abs(skew) > EQUAL_MS || lead > EQUAL_MS ? byRemaining : byStart
  }
  if (byRemaining !== null) return byRemaining
  return byStart !== null && lead <= EQUAL_MS && -lead < OLDEST_START_MS ? byStart : null
}

/** A new turn has its whole time, whatever a late message says; corrections of up to 1.5 seconds are taken. */
function endOfMainTime(
  start: number,
  length: number,
  left: number | null,
  now: number,
  isNewStreet: boolean,
) {
  const passed = now - start
  const isLateStreet = start > 0 && isNewStreet && passed > LATE_STREET_MS
  const isFresh = start > 0 && -passed <= EQUAL_MS && passed >= 0 && passed < EQUAL_MS
  const isTooShort =
    left !== null && (isLateStreet || left < 1 || (isFresh && left < Math.min(3, Math.max(1, length * 0.25))))
  const end = findEnd(isLateStreet ? 0 : start, length, left === null || isTooShort ? length : left, now)
  const whole = now + length * 1000
  return end !== null && (end - now) / 1000 >= Math.max(0, length - 1.5) ? end : whole
}

/** The turn after a message. One that came late changes nothing, since it would turn the clock back. */
export function followTurn(clock: TurnClock, state: Snapshot | null, now: number): TurnClock {
  const phase = state?.phase ?? 'waiting'
  const seat = state?.currentPlayerSeat ?? null
  if (!state || seat === null) return { ...clock, phase, seat: null, turn: null }

  const start = Math.max(0, state.actionStartTime ?? 0)
  const isSameHand = clock.hand === state.handId
  const handStartedAt = isSameHand ? clock.handStartedAt : 0
  const isSameTurn = isSameHand && clock.phase === phase && clock.seat === seat
  const isLateNews =
    start > 0 && (start < handStartedAt - MOST_BACKWARDS_MS || (isSameTurn && start < clock.startedAt))
  if (isLateNews) return clock

  const { isTimeBankPhase, timeRemaining } = state
  const length = state.actionTimeTotal || state.actionTimer || CONFIGURED_SECONDS
  const key = [
    state.handId ?? 'no-hand',
    phase,
    seat,
    isTimeBankPhase ? 'tb' : 'main',
    state.actionStartTime ?? 0,
  ].join('-')
  const next: TurnClock = {
    ...clock,
    hand: state.handId,
    phase,
    seat,
    key,
    startedAt: isSameTurn ? Math.max(clock.startedAt, start) : start,
    handStartedAt: Math.max(handStartedAt, start),
  }
  if (!clock.turn || key !== clock.key) {
    const endsAt = isTimeBankPhase
      ? (findEnd(start, length, timeRemaining, now) ?? now + length * 1000)
      : endOfMainTime(start, length, timeRemaining, now, clock.phase !== phase)
    return { ...next, turn: { endsAt, length, isTimeBank: isTimeBankPhase } }
  }
  const left = Math.max(0, clock.turn.endsAt - now) / 1000
  if (timeRemaining === null || Math.abs(timeRemaining - left) <= MOST_DRIFT_SECONDS) return next
  return { ...next, turn: { ...clock.turn, endsAt: now + timeRemaining * 1000 } }
}

/*
 * Steps one clock by backend time and hands its state to watchers. Ticks, callers' events, stored
 * rows and answers to stores all go through dispatch, which steps the clock, carries out the
 * effects, sets the next wake-up and tells the watchers. Requests report back by dispatching
 * again, so the clock is replaced in that one place.
 */
import { backendNow, isTimeInDoubt, settleTime } from '@/core/backend/backend-time.ts'
import { onConnection } from '@/core/backend/connection.ts'
import { createPunctualTimer } from '@/core/device/punctual-timer.ts'
import type { ClockLevel, ClockRow } from '../clock.ts'
import { readClockForSure, storeClock } from '../engine/clock-requests.ts'
import { createWatchers } from '../use-clock.ts'
import {
  type ExternalClockEffect,
  type ExternalClockEvent,
  nextExternalStepAt,
  openExternalClock,
  stepExternalClock,
} from './external-clock.ts'

export type ExternalTimer = ReturnType<typeof runExternalTimer>

/** A step that comes this late means that the device slept. */
const SLEPT_MS = 3000

interface TimerOptions {
  tournamentId: string
  row: ClockRow
  levels: readonly ClockLevel[]
}

/** Runs the clock of one screen in the hall until it is closed. */
export function runExternalTimer({ tournamentId, row, levels }: TimerOptions) {
  const watchers = createWatchers()
  let clock = openExternalClock(row, levels, backendNow())
  // Infinity means that no step is awaited. Now minus Infinity is -Infinity, so the first dispatch
  // is not taken for a late one.
  let stepAt = Number.POSITIVE_INFINITY
  let isOpen = true

  const timer = createPunctualTimer(() => dispatch({ type: 'tick' }))

  function dispatch(event: ExternalClockEvent) {
    if (!isOpen) return
    if (isTimeInDoubt()) {
      // The event waits until the time is settled and is then dispatched afresh, so it is stepped
      // with the time read at that moment.
      settleTime().then(() => dispatch(event))
      return
    }
    const now = backendNow()
    // A step due at 10 000 and run at 13 500 is 3500 late, so the row is read again. The step does
    // not wait for it: the row arrives later as an event of its own.
    if (now - stepAt > SLEPT_MS) readRow()
    const step = stepExternalClock(clock, event, now)
    clock = step.clock
    step.effects.forEach(carryOut)
    stepAt = nextExternalStepAt(clock, now)
    // The time is read again because the effects have run since; the floor of 1 keeps the delay
    // positive for a step already due.
    if (Number.isFinite(stepAt)) timer.set(Math.max(1, stepAt - backendNow()))
    watchers.tell()
  }

  async function readRow() {
    const stored = await readClockForSure(tournamentId, () => isOpen)
    if (stored) dispatch({ type: 'row', row: stored })
  }

  async function carryOut(effect: ExternalClockEffect) {
    if (effect.type === 'readRow') return readRow()
    dispatch({ type: 'answer', answer: await storeClock(tournamentId, effect.advance) })
  }

  const stopLooking = onConnection((isOnline) => isOnline && readRow())
  dispatch({ type: 'tick' })
  return {
    dispatch,
    getState: () => clock,
    watch: watchers.watch,
    close() {
      isOpen = false
      stopLooking()
      timer.stop()
    },
  }
}

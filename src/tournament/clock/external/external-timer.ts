import { backendNow } from '@/core/backend-time.ts'
import { createPunctualTimer } from '@/core/punctual-timer.ts'
import type { BlindLevel, ClockRecord } from '../clock.ts'
import { readClock } from '../clock-requests.ts'
import {
  DEFAULT_LENGTH,
  EXTERNAL_CLOCK,
  type ExternalClockEffect,
  type ExternalClockEvent,
  nextExternalStepAt,
  stepExternalClock,
} from '../external-clock.ts'
import { createWatchers } from '../use-clock.ts'
import { offerLevel } from './actions.ts'

export type ExternalTimer = ReturnType<typeof runExternalTimer>

/** A tick that comes this late means that the device slept. */
const SLEPT_MS = 3000

interface TimerOptions {
  tournamentId: string
  row: ClockRecord
  levels: readonly BlindLevel[]
}

/** Runs the clock of one screen in the hall until it is closed. */
export function runExternalTimer({ tournamentId, row, levels }: TimerOptions) {
  const watchers = createWatchers()
  let clock = EXTERNAL_CLOCK
  let state = { ...clock, record: row }
  let stepAt = Number.POSITIVE_INFINITY
  let isOpen = true

  const timer = createPunctualTimer(() => {
    if (backendNow() - stepAt > SLEPT_MS) readRecord()
    dispatch({ type: 'tick' })
  })

  function dispatch(event: ExternalClockEvent) {
    if (!isOpen) return
    const now = backendNow()
    const turn = stepExternalClock(clock, event, now)
    clock = turn.clock
    state = { ...clock, record: clock.shown ?? row }
    turn.effects.forEach(carryOut)
    stepAt = nextExternalStepAt(clock, now)
    if (Number.isFinite(stepAt)) timer.set(Math.max(1, stepAt - backendNow()))
    watchers.tell()
  }

  async function readRecord() {
    const stored = await readClock(tournamentId)
    if (stored) dispatch({ type: 'record', row: stored })
  }

  async function carryOut(effect: ExternalClockEffect) {
    if (effect.type === 'readRecord') return readRecord()
    const { advance } = effect
    dispatch({ type: 'advanced', advance, row: await offerLevel(tournamentId, advance) })
  }

  dispatch({ type: 'levels', levels })
  dispatch({ type: 'record', row })
  return {
    dispatch,
    screen: { defaultLength: DEFAULT_LENGTH },
    getState: () => state,
    watch: watchers.watch,
    close() {
      isOpen = false
      timer.stop()
    },
  }
}

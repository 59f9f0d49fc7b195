/*
 * Plays events into the clock of a hall screen at chosen seconds and checks what it shows and
 * which effects it asks for. Time is passed in as a number, so no test waits or depends on the
 * real date. openScreen holds the clock between steps and gathers the effects, so a later check
 * sees all of them since the opening.
 */
import { expect, it } from 'vitest'
import { type ClockRow, enterLevel, stopTimer } from '../clock.ts'
import { toBroadcast } from '../engine/messages.ts'
import { level } from '../engine/simulation.ts'
import {
  type ExternalClockEffect,
  type ExternalClockEvent,
  openExternalClock,
  stepExternalClock,
} from './external-clock.ts'

const NOW = Date.UTC(2030, 0, 1, 18)
const LEVELS = [level(1, 600), level(2, 900)]
/**
 * A row whose level began so many seconds before NOW: running(1, 100) has 500 of its 600 seconds
 * left. A negative number puts the start after NOW.
 */
const running = (number: number, secondsAgo: number): ClockRow => ({
  status: 'running',
  updated_at: new Date(NOW).toISOString(),
  ...enterLevel(LEVELS[number - 1] ?? level(number, 600), true, NOW - secondsAgo * 1000),
})

/** A screen that has read the tournament; `at` steps it so many seconds later. */
function openScreen(row: ClockRow) {
  let clock = openExternalClock(row, LEVELS, NOW)
  const effects: ExternalClockEffect[] = []
  // Steps are expected in order of time, as each one goes on from the clock the last one left.
  const at = (seconds: number, event: ExternalClockEvent = { type: 'tick' }) => {
    const result = stepExternalClock(clock, event, NOW + seconds * 1000)
    clock = result.clock
    effects.push(...result.effects)
    return clock
  }
  // The payload is made for the same moment at which it is heard, as if it came without delay.
  const hear = (seconds: number, record: ClockRow) =>
    at(seconds, { type: 'stateHeard', payload: toBroadcast(record, NOW + seconds * 1000) })
  at(0)
  return { at, hear, effects }
}

it('takes what it heard last, and looks at the record when the controller falls silent', () => {
  const { at, hear, effects } = openScreen(running(1, 100))
  expect(at(1)).toMatchObject({ currentTime: 499, levelTransition: false })
  // Level 1 began 200 seconds before NOW and it is 2 seconds later: 600 - 202 = 398.
  expect(hear(2, running(1, 200)).currentTime).toBe(398)
  expect(at(11).currentTime).toBe(389)
  expect(effects).toEqual([])
  // Ten seconds after the broadcast at 2 it no longer counts, while at 11 only nine had passed.
  at(12)
  expect(effects).toEqual([{ type: 'readRow' }])
  // The stopped row replaces the broadcast, so the time stands at 345 and silence causes no second
  // read.
  expect(at(13, { type: 'row', row: stopTimer345() }).currentTime).toBe(345)
  expect(at(60)).toMatchObject({ currentTime: 345 })
  expect(effects).toHaveLength(1)
})

/**
 * Stopped after 255 of 600 seconds, which leaves 345.
 */
const stopTimer345 = () => ({ ...running(1, 0), ...stopTimer(running(1, 255), NOW) })

it('stays on a new level while the device that kept the clock before has yet to hear of it', () => {
  const before = running(1, 100)
  const { at, hear } = openScreen(before)
  at(1, { type: 'row', row: running(2, -1) })
  // One second after the change the old state is taken for a late echo. Three seconds later the
  // same state is believed, since a controller that still repeats it means it.
  expect(hear(2, before).shown.current_level).toBe(2)
  expect(hear(5, before).shown.current_level).toBe(1)
})

it('follows the first level that is edited before the start', () => {
  // With these columns empty the clock has not run yet, and its time comes from the structure.
  const clock = { current_level: null, timer_duration: null, timer_remaining: null, level_started_at: null }
  const { at } = openScreen({ ...running(1, 0), ...clock })
  expect(at(1).currentTime).toBe(600)
  expect(at(2, { type: 'levels', levels: [level(1, 1500)] }).currentTime).toBe(1500)
})

it('announces a change of level for a while, also back', () => {
  const { at, hear } = openScreen(running(1, 0))
  expect(hear(5, running(2, 0)).levelTransition).toBe(true)
  // Four seconds after the change is still within the 4.5 of the announcement; five seconds are
  // past it.
  expect(at(9).levelTransition).toBe(true)
  expect(at(10).levelTransition).toBe(false)
  expect(hear(11, running(1, 0)).levelTransition).toBe(true)
})

// Only the number differs while the start of the level stays, as when a level before it is
// removed. The time goes on: 900 - 31 = 869.
it('announces nothing when the same level only gets another number', () => {
  const row = running(2, 30)
  const { at } = openScreen(row)
  expect(at(1, { type: 'row', row: { ...row, current_level: 1 } })).toMatchObject({
    currentTime: 869,
    levelTransition: false,
  })
})

it('goes on when nobody controls the clock, and offers the next level to the record once', () => {
  const row = running(1, 600)
  const { at, effects } = openScreen(row)
  at(2)
  // No controller has ever spoken, so it is not silence that is waited for here: the finished
  // level stands at zero for a moment before the next one is shown.
  expect(effects).toEqual([])
  for (const second of [3, 4, 5]) at(second)
  // The new level starts at NOW, when level 1 ran out, not at the later second when the screen
  // moved on.
  const advance = {
    fields: enterLevel(level(2, 900), true, NOW),
    seen: row,
  }
  // Three further ticks give one offer, because the clock remembers the level it has offered.
  expect(effects).toEqual([{ type: 'advance', advance }])

  // This screen may not write.
  expect(at(5, { type: 'answer', answer: { outcome: 'refused' } })).toMatchObject({
    currentTime: 895,
    levelTransition: true,
  })
  // A director has added time without this screen hearing of it: his clock counts.
  const adjusted = { ...row, level_started_at: running(1, 300).level_started_at }
  // The row in the answer replaces what was shown, back to level 1: 600 - 305 = 295.
  expect(at(5, { type: 'answer', answer: { outcome: 'outdated', row: adjusted } }).currentTime).toBe(295)
})

// Each case removes one condition for an offer: silence, a running clock, or a level to go on to.
it.each([
  ['a controller speaks', running(1, 595), running(1, 595)],
  ['the clock stands', { ...running(1, 0), ...stopTimer(running(1, 600), NOW) }, null],
  ['it was the last level', running(2, 900), null],
])('leaves the level alone while %s', (_, row, heard) => {
  const { at, hear, effects } = openScreen(row)
  if (heard) hear(5, heard)
  // The last step is at 11, six seconds after the broadcast at 5 and so still short of the seven
  // after which a controller counts as absent.
  for (let second = 5; second < 12; second++) at(second)
  expect(effects).toEqual([])
})

/*
 * Checks correctTimes on queues of waiting changes made by a device with a wrong clock. Small
 * builders make the three kinds of change, and the expected result is the same queue with only the
 * device's own moments shifted.
 */
import { expect, it } from 'vitest'
import { correctTimes } from './correct-times.ts'

const MINUTE_MS = 60_000
/** Of an evening at eight, as a device says it that is three hours fast. */
const at = (minute: number) => new Date(Date.UTC(2030, 0, 1, 23, minute)).toISOString()
/**
 * The same minute three hours earlier: at(5) is 23:05 and rightAt(5) is 20:05, which matches the
 * shift of -180 minutes used below.
 */
const rightAt = (minute: number) => new Date(Date.UTC(2030, 0, 1, 20, minute)).toISOString()
/**
 * The offset in place of a final Z is what marks this moment as told by the backend.
 */
const STORED = '2030-01-01T19:50:00+00:00'

/**
 * The first argument is the level start the device saw, the second the one it set; null stands for
 * no start.
 */
const clock = (seenAt: string | null, startedAt: string | null, isAutomatic = false) => ({
  action: 'store_clock',
  payload: { p_seen: { level_started_at: seenAt }, p_change: { level_started_at: startedAt } },
  isAutomatic,
})
const out = (p_gone_at?: string) => ({
  action: 'eliminate_player',
  payload: { p_gone_at },
  isAutomatic: false,
})

const sold = (made_at?: string) => ({
  action: 'change_entries',
  payload: { p_changes: [{ id: 'entry', made_at }] },
  isAutomatic: false,
})

// The order of the queue is part of the case. The automatic level from at(5) to at(25) moves only
// because at(5) was corrected in the change before it, and the next change then recognises at(25)
// in the same way.
it('puts right what was done by a wrong clock, with all that builds on it, and nothing that the backend told', () => {
  const done = [
    out(at(1)),
    out(STORED),
    out(),
    sold(at(2)),
    clock(STORED, null),
    clock(null, at(5)),
    clock(at(5), at(25), true),
    clock(at(25), null),
    out(at(1)),
  ].map((change, index) => ({ ...change, id: `${index}`, tournament_id: 't', title: '' }))
  const right = correctTimes(done, -180 * MINUTE_MS).map(({ action, payload, isAutomatic }) => ({
    action,
    payload,
    isAutomatic,
  }))
  expect(right).toEqual([
    out(rightAt(1)),
    out(STORED),
    out(),
    sold(rightAt(2)),
    clock(STORED, null),
    clock(null, rightAt(5)),
    clock(rightAt(5), rightAt(25), true),
    clock(rightAt(25), null),
    out(rightAt(1)),
  ])
})

it('leaves alone a level that came because the one before it, which the backend had told, was over', () => {
  // Here the start that was seen is a backend moment, so nothing before it was corrected and the
  // automatic start at(10) must stay, even with a shift of one minute.
  const change = { ...clock(STORED, at(10), true), id: '1', tournament_id: 't', title: '' }
  expect(correctTimes([change], MINUTE_MS)).toEqual([change])
})

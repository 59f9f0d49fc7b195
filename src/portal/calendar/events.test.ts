/*
 * Checks filtering, order, month totals and fee scale against one small set of events. Expected
 * results are given as positions in that set, so its order matters.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { type CalendarFilter, describeMonth, feeScaleOf, filterEvents } from './events.ts'

/**
 * Half past midnight in local time: east of Greenwich the stored UTC date is the day before, which
 * shows up code that cuts the day from the string. The club also decides the format.
 */
const event = (status: string, participation_fee: number | null, clan_id: string | null, day = 5) => ({
  status,
  participation_fee,
  clan_id,
  tournament_format: clan_id ? 'freezeout' : 'knockout',
  start_time: new Date(2026, 2, day, 0, 30).toISOString(),
})
/**
 * In order of start time. Day 32 of March rolls over to 1 April, so the last event lies outside
 * the month.
 */
const events = [
  event('registration', 500, 'a'),
  event('running', null, 'b'),
  event('paused', 1550, null, 6),
  event('finished', 150_000, 'a', 6),
  event('completed', 900, 'b', 32),
]
const ALL: CalendarFilter = {
  clubs: new Set(),
  format: null,
  status: null,
  lowestFee: null,
  highestFee: null,
}

// A missing fee counts as 0 and drops out from 500 up. Both ends are included: 500 to 900 keeps
// the events at 500 and at 900.
it.each<[Partial<CalendarFilter>, number[]]>([
  [{}, [0, 1, 2, 3, 4]],
  [{ clubs: new Set(['a']) }, [0, 3]],
  [{ format: 'knockout' }, [2]],
  [{ status: 'active' }, [1, 2]],
  [{ status: 'completed' }, [3, 4]],
  [{ lowestFee: 500 }, [0, 2, 3, 4]],
  [{ lowestFee: 500, highestFee: 900 }, [0, 4]],
])('narrowed to %o', (changes, left) => {
  expect(filterEvents(events, { ...ALL, ...changes })).toEqual(left.map((index) => events[index]))
})

it('stands by time, whenever it was announced', () => {
  expect(filterEvents([...events].reverse(), ALL).map(({ start_time }) => start_time)).toEqual(
    events.map(({ start_time }) => start_time),
  )
})

// The April event is left out, which leaves four on the 5th and 6th. The event without a club adds
// none, and the missing fee makes the lowest 0.
it('counts what starts after midnight for the day that has begun', () => {
  expect(describeMonth(events, dayjs('2026-03-01'))).toEqual({
    tournaments: 4,
    clubs: 2,
    days: 2,
    lowestFee: 0,
  })
  expect(describeMonth([], dayjs()).lowestFee).toBeNull()
})

// The highest fee, 1550, is rounded up to 1600; without events the scale still reaches 1000.
it('has a scale on which each fee can be reached', () => {
  expect(feeScaleOf(events.slice(0, 3))).toBe(1600)
  expect(feeScaleOf([])).toBe(1000)
})

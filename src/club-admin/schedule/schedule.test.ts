/*
 * Checks the schedule's calculations against a fixed now, so the results don't depend on the day
 * of the run. Small builders make tournaments from local dates. The cases sit mostly on the edges:
 * midnights, limits of places and the thousand in fees.
 */
import { expect, it } from 'vitest'
import { daysUntil, fillOf, formatFeeShort, isHot, planSchedule } from './schedule.ts'

/**
 * Months count from 0, so this is 15 January, 15:00 local time.
 */
const now = new Date(2025, 0, 15, 15, 0)
/**
 * Days below 1 run back into December: day 0 is the 31st, day -13 is the 18th.
 */
const at = (day: number, hours = 0, minutes = 0) => new Date(2025, 0, day, hours, minutes).toISOString()

let made = 0
/**
 * Each call takes the next number, so ids differ and a test can tell by id which tournaments were
 * chosen.
 */
const tournament = (start_time: string | null, status = 'registration', is_archived = false) => ({
  id: String(++made),
  name: `Турнир ${made}`,
  status,
  is_archived,
  is_forgotten: false,
  start_time,
  max_players: 10,
  tournament_format: null,
  counts: { entries: 0, reentries: 0, additional_sets: 0 },
})

it('counts days from midnight to midnight, the last one included', () => {
  const late = tournament(at(15, 23, 30))
  const weekAhead = tournament(at(22))
  // Given out of order on purpose of the sorting: the expected lists follow the starts, not this
  // array.
  const plan = planSchedule(
    [
      tournament(at(22, 0, 1), 'scheduled'),
      weekAhead,
      late,
      tournament(at(15, 10)),
      tournament(at(16, 19), 'registration', true),
      tournament(at(14, 19), 'paused'),
      tournament(null),
    ],
    now,
  )
  expect(plan.today.map(({ start }) => start.hour())).toEqual([10, 23])
  expect(plan.upcoming.map(({ id }) => id).slice(0, 2)).toEqual([late.id, weekAhead.id])
  // The seven days take in 10:00 and 23:30 today and midnight of the 22nd. One minute past that
  // midnight counts just for the thirty days, hence 3 and 4. The archived one is in neither.
  expect([plan.in7Days, plan.in30Days, plan.running.length, plan.undated.length]).toEqual([3, 4, 1, 1])
  expect([late.start_time, at(16), at(27, 20)].map((start) => daysUntil(start ?? '', now))).toEqual([
    0, 1, 12,
  ])
})

it('tells how many tournaments an average week had, today apart', () => {
  // Every second day back from the 14th: ten starts, the last on day -4.
  const month = Array.from({ length: 10 }, (_, index) => tournament(at(14 - index * 2, 19), 'finished'))
  // The window opens at midnight 28 days before today, which is day -13. That start counts, while
  // 23:00 on day -14 and 01:00 today fall outside: 10 + 1 = 11 over four weeks.
  const plan = planSchedule(
    [...month, tournament(at(15, 1)), tournament(at(-13)), tournament(at(-14, 23))],
    now,
  )
  expect([plan.perWeek, plan.completed]).toEqual([11 / 4, 10])
})

it('calls a tournament hot from the eighth of ten places on', () => {
  const field = (entries: number, max_players: number | null = 10) => ({
    max_players,
    counts: { entries, reentries: 0, additional_sets: 0 },
  })
  // Twelve entries for ten places stop at 100, and a limit of 0 counts as no limit.
  expect([field(7), field(8), field(12), field(8, 0)].map(fillOf)).toEqual([70, 80, 100, null])
  // Exactly 70 per cent is not hot yet.
  expect([field(7), field(8), field(8, null)].map(isHot)).toEqual([false, true, false])
})

it.each([
  [null, '0'],
  [999, '999'],
  [1000, '1k'],
  [1500, '1.5k'],
  [20_000, '20k'],
])('shortens %s to %s', (fee, text) => {
  expect(formatFeeShort(fee)).toBe(text)
})

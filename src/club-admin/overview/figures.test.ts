/*
 * Pins down the bounds and sums of the pure functions in figures.ts, with fixed counts and dates
 * in place of a database or a clock.
 */
import { expect, it } from 'vitest'
import { type ClubCounts, countByStatus, healthScore, startsOfDays, summarize } from './figures.ts'

/**
 * Three members are one short of what earns points, so this club scores 0 while offline.
 */
const NEW_CLUB: ClubCounts = {
  tournaments: 0,
  finished: 0,
  running: 0,
  scheduled: 0,
  members: 3,
  results: 0,
  points: 0,
  finished_by_day: [],
  results_by_day: [],
}
/**
 * Finished, results, points and members each lie just one above their bounds, so raising any of
 * these bounds breaks the expected 100.
 */
const BUSY = {
  ...NEW_CLUB,
  tournaments: 9,
  finished: 4,
  running: 1,
  scheduled: 2,
  members: 4,
  results: 11,
  points: 101,
}

it('sees how much life there is in a club', () => {
  expect(healthScore(NEW_CLUB, false)).toBe(0)
  // 10 for the fourth member and 10 for being live.
  expect(healthScore({ ...NEW_CLUB, members: 4 }, true)).toBe(20)
  expect(healthScore(BUSY, true)).toBe(100)
})

it('leaves out the kinds of tournament that there are none of', () => {
  expect(countByStatus(NEW_CLUB)).toEqual([])
  // The last 2 are the other kinds: 9 - 4 - 1 - 2.
  expect(countByStatus(BUSY).map(({ value }) => value)).toEqual([4, 1, 2, 2])
})

it('begins the week six days ago, also where a day has another length', () => {
  // Months count from 0, so this is half past midnight on 2 March, and six days back crosses into
  // February.
  const days = startsOfDays(new Date(2026, 2, 2, 0, 30))
  expect(days[0]).toEqual(new Date(2026, 1, 24))
  expect(days[6]).toEqual(new Date(2026, 2, 2))
})

it('adds up what is under way, also in a pause', () => {
  const tournament = (status: string, entries: number) => ({
    status,
    counts: { entries, playing: entries - 1, rps_pool: 100 * entries },
  })
  const open = [tournament('running', 6), tournament('paused', 3), tournament('registration', 1)]
  const { running, toCome, ...sums } = summarize(open)
  // Playing takes in only the running and the paused one, 5 + 2; entries also count the one in
  // registration, 6 + 3 + 1.
  expect(sums).toEqual({ playing: 7, entries: 10, points: 1000 })
  expect([running.length, toCome.length]).toEqual([2, 1])
})

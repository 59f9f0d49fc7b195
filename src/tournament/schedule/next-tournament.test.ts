/*
 * Checks the limits of three small rules: how a countdown is worded, which entry comes next, and
 * where a pulled card rests.
 */
import { expect, it } from 'vitest'
import { chooseNext, formatStartCountdown, restAfterPull } from './next-tournament.ts'

const MINUTE = 60_000

// Units are cut, not rounded: 1640 minutes are 1 day, 3 hours and 20 minutes, and the 20 are
// dropped.
it.each([
  [27 * 60 + 20, '1д 3ч'],
  [125, '2ч 5м'],
  [45.5, '45 мин'],
  [0.5, '0 мин'],
  [0, null],
  [-5, null],
])('%d minutes before the start: %s', (minutes, text) => {
  expect(formatStartCountdown(minutes * MINUTE)).toBe(text)
})

it('looks ahead first, then at what is played', () => {
  const now = new Date('2030-01-02T12:00:00Z')
  const entry = (status: string, day: number) => ({
    tournament: { status, start_time: `2030-01-0${day}T18:00:00Z` },
  })
  // Now is noon on the 2nd, so `late` should have started yesterday and is chosen last.
  const [late, running, soon, later] = [
    entry('registration', 1),
    entry('running', 1),
    entry('registration', 2),
    entry('registration', 5),
  ]
  expect(chooseNext([late, later, running, soon], now)).toBe(soon)
  expect(chooseNext([late, running], now)).toBe(running)
  expect(chooseNext([late], now)).toBe(late)
  expect(chooseNext([], now)).toBeUndefined()
})

it('shows the action only after a wide pull', () => {
  expect([-59, -61].map(restAfterPull)).toEqual([0, -72])
})

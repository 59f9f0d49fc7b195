/*
 * Pins how the figures of a row are read: which column wins, what an absent limit means, and which
 * statuses count as finished.
 */
import { expect, it } from 'vitest'
import { entryFee, freePlaces, reentryCount } from './fields.ts'
import { isFinished } from './statuses.ts'

it('reads the older column where the present one is empty or 0', () => {
  expect(entryFee({ participation_fee: 0, buy_in: 1500 })).toBe(1500)
  expect(entryFee({ participation_fee: 1000, buy_in: 1500 })).toBe(1000)
  expect(entryFee({ participation_fee: null })).toBe(0)
  // The columns are alternatives, not parts of a sum: 2 and 2 stay 2.
  expect(reentryCount({ reentries: 2, rebuys: 2 })).toBe(2)
})

it('has no limit without a number of players', () => {
  // 9 − 10 would be −1; an overfull field has 0 places left.
  expect(freePlaces({ max_players: 9 }, 10)).toBe(0)
  expect(freePlaces({ max_players: 0 }, 500)).toBe(Number.POSITIVE_INFINITY)
  expect(freePlaces({ max_players: null }, 500)).toBe(Number.POSITIVE_INFINITY)
})

it('takes both words for a finished tournament', () => {
  expect(['finished', 'completed', 'paused'].map(isFinished)).toEqual([true, true, false])
})

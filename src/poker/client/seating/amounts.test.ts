/*
 * Pins the amounts proposed for buying in and for topping up a stack, at a table that takes 200 to
 * 2000.
 */
import { expect, it } from 'vitest'
import { type BuyInLimits, buyInPresets, topUpPresets, topUpRange, usualBuyIn } from './amounts.ts'

const limits: BuyInLimits = { minBuyIn: 200, maxBuyIn: 2000, playerBalance: 10_000, bigBlind: 20 }

// 20 × 20 = 400 lies within the limits, 20 × 5 = 100 is raised to 200, and 20 × 500 = 10000 is cut
// to 2000.
it.each([
  [20, 400],
  [5, 200],
  [500, 2000],
])('proposes at a big blind of %i to begin with %i', (bigBlind, amount) => {
  expect(usualBuyIn({ ...limits, bigBlind })).toBe(amount)
})

// With 1000 diamonds the middle of 1100 can't be paid; with 150 not even the minimum can.
it.each([
  [10_000, 'Мин 200, 55BB 1100, Макс 2000'],
  [1000, 'Мин 200, Макс 1000'],
  [150, ''],
])('offers with %i diamonds %s', (playerBalance, presets) => {
  const own = { ...limits, playerBalance }
  expect(
    buyInPresets(own)
      .map(({ label, amount }) => `${label} ${amount}`)
      .join(', '),
  ).toBe(presets)
})

// At 1800 there is room for 200, less than 20BB = 400. A stack above the maximum may grow by 0,
// not by a negative amount.
it.each([
  [1800, 200, ['Макс']],
  [1000, 1000, ['20BB', '50BB', 'Макс']],
  [2000, 0, []],
  [2600, 0, []],
])('lets a stack of %i grow by %i', (currentStack, most, presets) => {
  const range = topUpRange({ ...limits, currentStack })
  expect(range.max).toBe(most)
  expect(topUpPresets(20, range).map(({ label }) => label)).toEqual(presets)
})

/*
 * Checks the way from an entry's prices to roubles, from roubles to whole points, and from the
 * pool to its shares. Most expectations turn on where a fraction is cut off and on which price
 * holds for a thing sold earlier.
 */
import { expect, it } from 'vitest'
import { calculateRpsPool, entryMoney, entryRevenue, formatRps, poolParts, sharePool } from './money.ts'

const FEES = { participation_fee: 1005, reentry_fee: 0, rebuy_cost: 505, additional_fee: 5 }
/**
 * By FEES these are worth 1510, 1010 and 1005. The first has one re-entry, not two, and it costs
 * 505, as a reentry_fee of 0 gives way to rebuy_cost.
 */
const ENTRIES = [
  { reentries: 1, rebuys: 1, ticket_id: null },
  { addons: 1, ticket_id: null },
  { ticket_id: 'won online' },
].map((entry) => ({ ...entry, earlier_terms: null }))

it('adds up what all have paid, by the older columns too: a ticket brings no money, but its points', () => {
  expect(entryRevenue(FEES, ENTRIES)).toEqual({ entries: 2010, reentries: 505, addons: 5, total: 2520 })
  expect(ENTRIES.map((entry) => entryMoney(FEES, entry))).toEqual([1510, 1010, 0])
})

// At 0.1 the third entry's 100.5 points become 100, so the pool is 352. The parts are cut by kind
// instead: 3015 roubles of entries give 301, 505 give 50 and 5 give 0, together 351. The ticket's
// entry counts in both.
it.each([
  [0.1, 151 + 101 + 100, { entries: 301, reentries: 50, addons: 0 }],
  [0.2, 302 + 202 + 201, { entries: 603, reentries: 101, addons: 1 }],
  [0, 0, { entries: 0, reentries: 0, addons: 0 }],
])('makes whole points of what each has paid: at %s there are %i', (rate, pool, parts) => {
  expect(calculateRpsPool(FEES, ENTRIES, rate)).toBe(pool)
  expect(poolParts(FEES, ENTRIES, rate)).toEqual(parts)
  expect(calculateRpsPool(FEES, [], rate)).toBe(0)
})

it('leaves what was sold its price, in the order of selling', () => {
  // Two re-entries have listed prices and the third takes the present 500: 300 + 400 + 500 = 1200.
  const entry = {
    reentries: 3,
    additional_sets: 1,
    ticket_id: null,
    earlier_terms: { participation_fee: [100], reentry_fee: [300, 400], additional_fee: [2000] },
  }
  const now = { participation_fee: 1000, reentry_fee: 500, additional_fee: 0 }
  expect(entryRevenue(now, [entry, { ticket_id: null, earlier_terms: null }])).toEqual({
    entries: 1100,
    reentries: 1200,
    addons: 2000,
    total: 4300,
  })
  // The ticket takes off the 100 at which this entry was sold, not the present 1000: 3300 − 100.
  expect(entryMoney(now, { ...entry, ticket_id: 'won online' })).toBe(3200)
  expect(calculateRpsPool(now, [entry], 0.1)).toBe(330)
})

it('loses no point to the fractions of the machine', () => {
  expect(calculateRpsPool({ participation_fee: 100 }, [{ earlier_terms: null }], 0.29)).toBe(29)
})

it.each([
  [3000, [50, 41.3, 8.7], [1500, 1239, 261]],
  [1001, [50, 30, 20], [500, 300, 200]],
  [100, [33.4, 33.3, 33.3], [33, 33, 33]],
  [101, [50, 30], [50, 30]],
  // More than there is.
  [1000, [65, 65], [500, 500]],
  [1000, [80, 30, 20], [615, 230, 153]],
  [0, [100], [0]],
  [500, [], []],
])('shares a pool of %i as %j, and never more than it holds', (pool, percentages, shares) => {
  // With 80, 30 and 20 the sum of 130 is the divisor: 615, 230 and 153 leave 2 points over. 50 and
  // 30 stay below 100, so the rest of 101 isn't handed out.
  expect(sharePool(pool, percentages)).toEqual(shares)
})

it('is written with its unit', () => {
  expect(formatRps(0)).toBe('0\u00a0RPS')
  expect(formatRps(12_500)).toMatch(/^12\s500\sRPS$/)
})

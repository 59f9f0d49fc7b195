import { expect, it } from 'vitest'
import { entryRevenue, type PoolRounding, rpsPool } from './money.ts'

const FEES = { participation_fee: 1005, reentry_fee: 0, rebuy_cost: 505, additional_fee: 5 }
const ENTRIES = [{ reentries: 1, rebuys: 1 }, { addons: 1 }, {}]

it('adds up what all have paid, by the older columns too', () => {
  expect(entryRevenue(FEES, ENTRIES)).toEqual({ entries: 3015, reentries: 505, addons: 5, total: 3525 })
})

it.each<[PoolRounding, number]>([
  // 301.5 + 50.5 + 0.5
  ['each part', 302 + 51 + 1],
  // 151 + 101 + 100.5
  ['each entry down', 151 + 101 + 100],
  ['total down', 352],
  ['total', 353],
  ['none', 352.5],
])('rounds %s', (rounding, points) => {
  expect(rpsPool(FEES, ENTRIES, rounding)).toBe(points)
  expect(rpsPool(FEES, [], rounding)).toBe(0)
})

it('takes another rate of points per rouble', () => {
  expect(rpsPool({ participation_fee: 1000 }, ENTRIES, 'total down', 0.2)).toBe(600)
  expect(rpsPool({ participation_fee: 100 }, [{}], 'each entry down', 0.29)).toBe(29)
})

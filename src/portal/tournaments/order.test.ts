/*
 * Runs each order of `orderTournaments` over one list of four tournaments that stand in the order
 * of their starts.
 */
import { expect, it } from 'vitest'
import { type Order, orderTournaments } from './order.ts'

const tournament = (id: string, fee: number | null, entries: number, max_players: number | null) => ({
  id,
  participation_fee: fee,
  counts: { entries },
  max_players,
})
const list = [
  tournament('a', 1500, 45, null),
  tournament('b', null, 8, 10),
  tournament('c', 1500, 16, 20),
  tournament('d', 3000, 0, 0),
]

// For `fill`, b (8/10) and c (16/20) tie at 0.8, while a and d have no usable limit and tie at 0.
it.each<[Order, string]>([
  ['date', 'abcd'],
  ['buyin-asc', 'bacd'],
  ['buyin-desc', 'dacb'],
  ['fill', 'bcad'],
])('orders by %s, equal ones by their starts', (order, ids) => {
  expect(
    orderTournaments(list, order)
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids)
})

/*
 * Checks `findPrizes` on stored payouts, writing each place as `amount+tickets`.
 */
import { expect, it } from 'vitest'
import { findPrizes } from './prizes.ts'

const payout = (position: number, percentage: number, amount: number | null = null) => ({
  ...{ position, percentage, amount },
  player_id: null,
})

// In the odd case each half of 1001 is rounded down to 500, then the first place takes what the
// others leave: 1001 - 500 = 501. Two places with tickets outnumber one payout, so the second
// reads `0+1`.
it.each([
  ['a pool and tickets', 1000, 0, [payout(1, 60), payout(2, 40)], 1, ['600+1', '400+0']],
  ['a guarantee above the pool', 100, 999, [payout(1, 100)], 0, ['999+0']],
  ['what was paid in the end', 999, 0, [payout(1, 60, 600), payout(2, 40, 399)], 0, ['600+0', '399+0']],
  ['odd diamonds', 1001, 0, [payout(1, 50), payout(2, 50)], 0, ['501+0', '500+0']],
  ['tickets alone', 0, 0, [payout(1, 100)], 2, ['0+2', '0+1']],
])('tells what places bring: %s', (_, prize_pool, guaranteed_prize_pool, payouts, tickets_for_top, told) => {
  const prizes = findPrizes({ prize_pool, guaranteed_prize_pool, payouts, tickets_for_top })
  expect(prizes.map(({ amount, tickets }) => `${amount}+${tickets}`)).toEqual(told)
})

/*
 * Checks which sounds cuesBetween picks for two neighbouring states, without playing them: first
 * through a recorded run of states, then around a single call that ends a street.
 */
import { expect, it } from 'vitest'
import { RECORDED_HAND } from './recorded-hand.ts'
import { cuesBetween } from './table-sounds.ts'
import type { TableState } from './table-state.ts'

it('lets everything that happens in a hand be heard once', () => {
  const heard = RECORDED_HAND.slice(1).map((state, index) => {
    // The list mapped here starts at the second state, so the same index in the full one gives the
    // state before.
    const before = RECORDED_HAND[index]
    return before ? cuesBetween(before, state).map(([play]) => play.slice(4)) : []
  })
  expect(heard.map((cues) => cues.join(' '))).toEqual([
    'Shuffle Deal Deal',
    ...['Raise', 'Fold', 'Call', 'AllIn', 'Fold', 'Fold', 'Call', 'Fold', 'Fold', 'Call', 'Fold'],
    'Deal Deal Deal',
    ...['Check', 'Bet', 'Call'],
    'Deal',
    ...['Check', 'Check'],
    'Deal',
    ...['Bet', 'AllIn'],
    '',
    'ChipSlide',
    'Shuffle Deal Deal',
  ])
})

it('lets the call that ends a street be heard once, whether its bets are drawn or collected already', () => {
  const before = RECORDED_HAND[14] as TableState
  const [first, ...others] = before.players
  // The lastAmount stays 300 when betAmount drops to 0, and it is the one compared first, so
  // collecting the bets doesn't count as another act.
  const called = { ...first, lastAction: 'call', lastAmount: 300 } as TableState['players'][number]
  const table = (betAmount: number, phase = before.phase): TableState => ({
    ...before,
    phase,
    players: [{ ...called, betAmount }, ...others],
  })
  const heard = (one: TableState, next: TableState) => cuesBetween(one, next).map(([play]) => play)
  expect(heard(before, table(300))).toEqual(['playCall'])
  expect(heard(table(300), table(0))).toEqual([])
  // Both changes come in one step here: the act is heard first, then the card of the new street.
  expect(heard(before, table(0, 'turn'))).toEqual(['playCall', 'playDeal'])
})

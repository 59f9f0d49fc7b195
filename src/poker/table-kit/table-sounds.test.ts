import { expect, it } from 'vitest'
import { RECORDED_HAND } from './recorded-hand.ts'
import { cuesBetween } from './table-sounds.ts'

it('lets everything that happens in a hand be heard once', () => {
  const heard = RECORDED_HAND.slice(1).map((state, index) => {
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

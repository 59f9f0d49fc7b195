/*
 * Runs finger paths through `decideAxis` and `readSwipe` together, as the viewer does.
 */
import { expect, it } from 'vitest'
import { type Axis, decideAxis } from '@/ui/scrolling/axis.ts'
import { readSwipe } from './swipe.ts'

it.each([
  ['too short to turn', [[-50, 0]], undefined],
  ['to the left', [[-51, 0]], 'next'],
  ['to the right', [[51, 20]], 'previous'],
  ['not far enough to close', [[0, 120]], undefined],
  ['upwards', [[0, -121]], 'close'],
  [
    'upright at first',
    [
      [2, 11],
      [-200, 30],
    ],
    undefined,
  ],
  [
    'sideways at first',
    [
      [-11, 2],
      [-20, 300],
    ],
    undefined,
  ],
])('a swipe %s', (_, path, expected) => {
  let axis: Axis | undefined
  let [dx = 0, dy = 0]: number[] = []
  // The axis is carried from point to point, but only the last distances are judged: after [2, 11]
  // the swipe stays upright, so -200 sideways doesn't turn the table.
  for ([dx = 0, dy = 0] of path) axis = decideAxis(axis, dx, dy)
  expect(readSwipe(axis, dx, dy)).toBe(expected)
})

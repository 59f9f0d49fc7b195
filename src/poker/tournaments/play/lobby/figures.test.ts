/*
 * Checks the stack figures and the bubble on small fields.
 */
import { expect, it } from 'vitest'
import { findBubble, findStacks } from './figures.ts'

it('measures the stacks of those who are left', () => {
  const stack = (chips: number, status: 'playing' | 'eliminated' = 'playing') => ({ chips, status })
  // The empty stack still in play makes three, so 1000 / 3 is cut to 333, but the smallest passes
  // over it.
  expect(findStacks([stack(700), stack(0), stack(300), stack(0, 'eliminated')])).toEqual({
    left: 3,
    average: 333,
    largest: 700,
    smallest: 300,
  })
  expect(findStacks([stack(0)])).toEqual({ left: 1, average: 0, largest: 0, smallest: 0 })
  expect(findStacks([])).toEqual({ left: 0, average: 0, largest: 0, smallest: 0 })
})

// The last row has no paid places, hence no bubble.
it.each([
  [4, 2, null],
  [3, 2, 'bubble'],
  [2, 2, 'in the money'],
  [1, 0, null],
])('%i left, %i paid: %s', (left, paid, state) => {
  expect(findBubble(left, paid)).toBe(state)
})

/*
 * Checks the resting offset just before and just past the threshold.
 */
import { expect, it } from 'vitest'
import { restAfterPull } from './pull.ts'

it('shows the action only after a wide pull', () => {
  expect([-59, -61].map(restAfterPull)).toEqual([0, -72])
})

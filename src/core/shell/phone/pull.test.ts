/*
 * Checks how far a finger's way pulls the page, including the cap at 100 and the floor at zero.
 */
import { expect, it } from 'vitest'
import { followPull, PULL_REFRESH_THRESHOLD } from './pull.ts'

// The last two rows differ only in `isPulling`: 30 across and 20 down is refused at the start, but
// pulls 10 once under way.
it.each([
  { down: 144, pull: PULL_REFRESH_THRESHOLD },
  { down: 120, pull: 60 },
  { down: 300, pull: 100 },
  { down: -40, pull: 0 },
  { across: 30, down: 20, pull: null },
  { across: 30, down: 20, isPulling: true, pull: 10 },
])('follows a finger: $across, $down', ({ across = 0, down, isPulling = false, pull }) => {
  expect(followPull(across, down, isPulling)).toBe(pull)
})

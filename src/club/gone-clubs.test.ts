import { expect, test } from 'vitest'
import { isClubGone } from './gone-clubs.ts'

test('a link to a club is given up only after the backend has answered without it', () => {
  const data = [{ id: 'night' }]
  const read = { data, isSuccess: true, fetchStatus: 'idle' } as const
  expect(isClubGone(read, 'night')).toBe(false)
  expect(isClubGone(read, null)).toBe(false)
  expect(isClubGone(read, 'founded later')).toBe(true)
  // An older copy, while the answer is on its way, while there is no connection, and after a failure.
  expect(isClubGone({ ...read, fetchStatus: 'fetching' }, 'founded later')).toBe(false)
  expect(isClubGone({ ...read, fetchStatus: 'paused' }, 'founded later')).toBe(false)
  expect(isClubGone({ ...read, isSuccess: false }, 'founded later')).toBe(false)
})

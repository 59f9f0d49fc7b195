/*
 * Checks whom `findField` counts at each stage of a tournament, and that `findAbsent` returns the
 * rest.
 */
import { expect, it } from 'vitest'
import { findAbsent, findField } from './attendance.ts'

it('counts who has come once play begins, and whoever has a place in the end', () => {
  const entries = [
    { status: 'playing' },
    { status: 'eliminated', final_position: 2 },
    { status: 'registered', seat_number: 7 },
    { status: 'registered' },
  ]
  const count = (status: string, field = entries) => findField(status, field).length
  // While play is on, a seat is enough to count, so only the last entry drops out; at the end only
  // the second has a place.
  expect(['registration', 'running', 'paused', 'finished'].map((status) => count(status))).toEqual([
    4, 3, 3, 1,
  ])
  // Nobody has come here, so everybody counts and nobody is absent.
  expect(count('running', entries.slice(3))).toBe(1)
  expect(findAbsent('paused', entries)).toEqual([{ status: 'registered' }])
  expect(findAbsent('running', entries.slice(3))).toEqual([])
  expect(findAbsent('registration', entries)).toEqual([])
})

/*
 * Checks how `keepPlaces` merges new rows into those already on the screen.
 */
import { expect, it } from 'vitest'
import { keepPlaces } from './use-staying-put.ts'

const rows = (text: string) => text.split(' ').map((id) => ({ id }))

// In the last case y has index 3 among the new rows, so it lands before c.
it.each([
  ['who goes', 'a c', 'a b c', 'a b c'],
  ['who would be sorted anew', 'c b a', 'a b c', 'a b c'],
  ['both, and two who are new', 'x c a y', 'a b c', 'x a b y c'],
])('keeps the place of %s', (_, now, before, shown) => {
  expect(keepPlaces(rows(now), rows(before)).map(({ id }) => id)).toEqual(shown.split(' '))
})

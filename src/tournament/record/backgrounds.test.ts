/*
 * Checks how stored background values become picture addresses, and which values count as one's
 * own picture.
 */
import { expect, it } from 'vitest'
import { isOwnBackground, resolveTournamentBackground } from './backgrounds.ts'

// Both prefixes lead to the same preset, and a bare format has its own. An unknown id, an unknown
// word and a relative file name give null.
it.each([
  ['preset:ocean-blue', '/assets/ocean-blue.jpg'],
  ['gradient:ocean-blue', '/assets/ocean-blue.jpg'],
  ['preset:unknown', null],
  ['freezeout', '/assets/gold-cards-premium.jpg'],
  ['knockout', null],
  ['https://club.example/bg.jpg', 'https://club.example/bg.jpg'],
  ['bg.jpg', null],
  [null, null],
])('the background %s is %s', (value, picture) => {
  expect(resolveTournamentBackground(value)).toBe(picture)
})

it('tells a picture of one’s own from a preset', () => {
  expect(
    ['https://club.example/bg.jpg', 'preset:ocean-blue', 'gradient:gold-luxury', '', null].map(
      isOwnBackground,
    ),
  ).toEqual([true, false, false, false, false])
})

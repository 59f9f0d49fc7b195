/*
 * Pins down how stored background values become pictures, which of them count as one's own, and
 * which files may be uploaded under what path.
 */
import { expect, it } from 'vitest'
import {
  backgroundPath,
  isOwnBackground,
  refuseBackground,
  resolveTournamentBackground,
} from './backgrounds.ts'

// Both prefixes lead to the same picture, and a bare name may have one too; an unknown preset or a
// file name without a server gives null.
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
  expect(['https://club.example/bg.jpg', 'preset:ocean-blue', '', null].map(isOwnBackground)).toEqual([
    true,
    false,
    false,
    false,
  ])
})

// The limit is 5 × 1024 × 1024 = 5,242,880 bytes and is itself allowed; one byte more is refused.
// Of a name with several dots just the last part survives in the path.
it('takes pictures of up to 5 MB', () => {
  expect(refuseBackground({ type: 'image/png', size: 5_242_880 })).toBeUndefined()
  expect(refuseBackground({ type: 'image/png', size: 5_242_881 })).toBe('Максимум 5MB')
  expect(refuseBackground({ type: 'application/pdf', size: 1 })).toBe('Выберите изображение')
  expect(backgroundPath('зал.клуба.png', 1700000000000, 0.5)).toBe(
    'tournament-backgrounds/1700000000000-i.png',
  )
})

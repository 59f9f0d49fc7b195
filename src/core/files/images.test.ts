/*
 * Checks that stored picture references of several forms lead to an address that works now, and
 * that a player without a usable one gets a portrait picked from his seed. The last test compares
 * the portrait lists with the files on disk.
 */
import { existsSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { BACKEND_URL } from '../site/settings.ts'
import { MAFIA_AVATAR_IMAGES, POKER_AVATAR_IMAGES, pickAvatarByHash, resolveImageUrl } from './images.ts'

const FILE = '/storage/v1/object/public/gallery/avatars/a.png'

it.each([
  ['a file on an earlier host', `https://old.example${FILE}`, BACKEND_URL + FILE],
  ['a file uploaded twice', `${BACKEND_URL}${FILE}?t=111?t=222`, `${BACKEND_URL}${FILE}?t=222`],
  ['a portrait of another build', '/assets/mafia-avatar-3-Xy12.png', MAFIA_AVATAR_IMAGES[3]],
  ['a portrait by name', 'POKER-AVATAR-7', POKER_AVATAR_IMAGES[7]],
  ['a portrait that there is not', 'poker-avatar-30', 'poker-avatar-30'],
  ['an uploaded logo', 'data:image/png;base64,AA', 'data:image/png;base64,AA'],
  ['a picture elsewhere', 'https://t.me/i/userpic/1.jpg', 'https://t.me/i/userpic/1.jpg'],
  ['nothing', '', ''],
])('finds %s', (_, stored, address) => expect(resolveImageUrl(stored)).toBe(address))

it('draws the same portrait for the same player', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The character codes 97 + 98 + 99 make 294; 294 % 24 is 6, and numbering from 1 gives 7.
  expect(pickAvatarByHash('abc')).toBe(POKER_AVATAR_IMAGES[7])
  expect(resolveImageUrl(null, 'abc')).toBe(POKER_AVATAR_IMAGES[7])
  expect(resolveImageUrl('/assets/logo-old-9f3.png', 'abc')).toBe(POKER_AVATAR_IMAGES[7])
  // An empty seed falls back to `chance`: 0.999 × 24 rounds down to 23, the last portrait.
  expect(pickAvatarByHash('', 0.999)).toBe(POKER_AVATAR_IMAGES[24])
})

it('ships every portrait', () => {
  const all = [...Object.values(POKER_AVATAR_IMAGES), ...Object.values(MAFIA_AVATAR_IMAGES)]
  // The path is relative, so the tests must run from the directory that holds `public`.
  expect(all.filter((address) => !existsSync(`public${address}`))).toEqual([])
})

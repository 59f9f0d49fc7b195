/*
 * Pins down where `getClubIdFromUrl` finds a club in an address, and when the one kept by
 * `setPendingClubId` is used instead.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { getClubIdFromUrl, setPendingClubId } from './club-context.ts'

const ONE = '0B6C3A52-1F7E-4E0B-9C55-7D2B6F0A1E11'
const TWO = 'aaaaaaaa-bbbb-4ccc-8ddd-eeeeeeeeeeee'

const clubOf = (address: string) => getClubIdFromUrl(new URL(address, 'https://tavrello.ru'))

// A new map for each test, so a club remembered in one doesn't reach the next.
beforeEach(() => {
  const kept = new Map<string, string>()
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
})

// An empty `club` gives way to `club_id`, but a malformed `7` doesn't: the result is null.
it.each([
  [`/auth?club=${ONE}&club_id=${TWO}`, ONE],
  [`/auth?club=&club_id=${TWO}`, TWO],
  [`/auth?club=7&club_id=${TWO}`, null],
  [`/club/${ONE}/news#club=${TWO}`, ONE],
  [`/clubs/${TWO}`, TWO],
  ['/club/17', null],
  [`/auth?next=/club/${TWO}?tab=tournaments`, TWO],
  [`/auth?next=//elsewhere.com/club/${TWO}`, null],
  [`/auth#club=${TWO}`, TWO],
])('finds the club of %s', (address, club) => {
  expect(clubOf(address)).toBe(club)
})

it('remembers a club for addresses without one, and nothing that is no club id', () => {
  setPendingClubId(ONE)
  expect(clubOf('/auth')).toBe(ONE)
  expect(clubOf(`/club/${TWO}`)).toBe(TWO)
  // Null afterwards shows that a malformed id also drops the club remembered before.
  setPendingClubId('17')
  expect(clubOf('/auth')).toBeNull()
})

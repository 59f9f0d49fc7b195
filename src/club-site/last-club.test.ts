/*
 * Checks when an installed app is sent from the front page to the club that was last open. Browser
 * globals are replaced by stubs for each case, and the outcome is read from the call to
 * `history.replaceState`.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { beginWithLastClub, LAST_CLUB } from './last-club.ts'

vi.mock('@/core/device/installation.ts', () => ({ isInstalledApp: () => true }))

afterEach(() => vi.unstubAllGlobals())

// Each row holds the case's name, the address, the referrer, the address expected and, only where
// it isn't 'navigate', the type of navigation.
it.each([
  ['starts', '/', '', '/club/polnoch'],
  ['comes from the club', '/', 'https://kortaro.ru/club/polnoch', undefined],
  ["follows a friend's link", '/?tournamentId=7', '', undefined],
  ['opens another page', '/map', '', undefined],
  ['loads the front page again', '/', '', undefined, 'reload'],
])('opens the last club where an installed app %s: %s', (_, address, referrer, opened, type = 'navigate') => {
  const replaceState = vi.fn()
  // A `URL` has the `pathname`, `search` and `origin` that the code reads from `location`.
  vi.stubGlobal('location', new URL(address, 'https://kortaro.ru'))
  vi.stubGlobal('document', { referrer })
  vi.stubGlobal('history', { replaceState })
  vi.stubGlobal('performance', { getEntriesByType: () => [{ type }] })
  vi.stubGlobal('localStorage', { getItem: (key: string) => (key === LAST_CLUB ? 'polnoch' : null) })
  beginWithLastClub()
  // The third argument is the new address. Without a call the expression is undefined, which is
  // what the rows that stay put expect.
  expect(replaceState.mock.calls[0]?.[2]).toBe(opened)
})

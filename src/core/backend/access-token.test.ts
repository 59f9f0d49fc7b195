/*
 * Checks which stored session supplies the access token, and which stored shapes can be read. The
 * clock and localStorage are replaced, so expiry and the set of keys are fixed for each case.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.mock('../site/settings.ts', () => ({
  BACKEND_URL: 'https://house.backend.example',
  BACKEND_PROJECT_REF: 'current',
  LEGACY_PROJECT_REF: 'legacy',
}))

/**
 * Imported after the mock because the module works out its host label, here 'house', while
 * loading.
 */
const { getBestAccessToken, parseStoredSession } = await import('./access-token.ts')

const NOW = 1_800_000_000
/**
 * Without lifeSeconds there is no expires_at, which the parser reports as 0.
 */
const session = (access_token: string, lifeSeconds?: number) =>
  JSON.stringify({ access_token, ...(lifeSeconds !== undefined && { expires_at: NOW + lifeSeconds }) })

beforeEach(() => {
  vi.useFakeTimers({ now: NOW * 1000 })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Entries are own properties because the code lists keys with Object.keys. The name getItem turns
 * up there as well, but doesn't fit the pattern of session keys.
 */
const stored = (entries: Record<string, string>) =>
  vi.stubGlobal('localStorage', {
    ...entries,
    getItem: (key: string) => entries[key] ?? null,
  })

// A session needs more than 15 seconds left to count as valid, so 10 loses to 3600 despite its
// better key. Among valid ones the key decides first: 60 seconds under the project beat 9000 under
// the host.
test.each<[string, Record<string, string>, string | null]>([
  ['nothing stored', {}, null],
  ['an expired session rather than none', { 'sb-current-auth-token': session('old', -60) }, 'old'],
  [
    'a session about to end gives way to a living one',
    { 'sb-current-auth-token': session('ending', 10), 'sb-house-auth-token': session('living', 3600) },
    'living',
  ],
  [
    'the current project comes before the host',
    { 'sb-house-auth-token': session('host', 9000), 'sb-current-auth-token': session('project', 60) },
    'project',
  ],
  [
    'between equals the later end',
    { 'sb-one-auth-token': session('sooner', 60), 'sb-two-auth-token': session('later', 90) },
    'later',
  ],
  ['never the earlier project', { 'sb-legacy-auth-token': session('legacy', 3600) }, null],
  ['no known end counts as valid', { 'sb-x-auth-token': session('endless') }, 'endless'],
  ['what is no session is passed over', { 'sb-x-auth-token': '{broken', 'sb-y-auth-token': '{"a":1}' }, null],
])('%s', (_, entries, expected) => {
  stored(entries)
  expect(getBestAccessToken()).toBe(expected)
})

// All four shapes must give the same result, with seconds turned into milliseconds.
test('sessions as earlier builds wrapped them are read too', () => {
  const inner = { access_token: 'token', expires_at: NOW }
  for (const value of [inner, { currentSession: inner }, { session: inner }, [inner]])
    expect(parseStoredSession(JSON.stringify(value), 'key')).toEqual({
      token: 'token',
      expiresAtMs: NOW * 1000,
      storageKey: 'key',
    })
})

test('without a readable storage there is no token', () => {
  // Object.keys throws on undefined, and getBestAccessToken turns that into null.
  vi.stubGlobal('localStorage', undefined)
  expect(getBestAccessToken()).toBeNull()
})

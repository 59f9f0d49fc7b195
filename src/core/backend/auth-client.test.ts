/*
 * Signs in through the real client against a stubbed `fetch` whose clock runs two hours behind the
 * device's.
 */
import { expect, it, vi } from 'vitest'

const HOUR_S = 3600

it('counts the life of a session by the device’s own clock, however wrong that is', async () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  })
  // The answer's own `expires_at` thus lies an hour in the device's past: -2 h + 1 h.
  const backendTime = Date.now() / 1000 - 2 * HOUR_S
  const answer = { access_token: 'a.b.c', refresh_token: 'r', token_type: 'bearer', user: { id: 'anna' } }
  vi.stubGlobal('fetch', async () =>
    Response.json({ ...answer, expires_in: HOUR_S, expires_at: backendTime + HOUR_S }),
  )
  // Imported only after the stubs, since the client takes `localStorage` while its module loads.
  const { authClient } = await import('./auth-client.ts')
  const { data } = await authClient.signInWithPassword({ email: 'anna@example.com', password: 'password' })
  // A precision of -1 allows a difference of just under five seconds.
  expect(data.session?.expires_at).toBeCloseTo(Date.now() / 1000 + HOUR_S, -1)
  await authClient.stopAutoRefresh()
})

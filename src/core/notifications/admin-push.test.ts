/*
 * Checks `sendAdminPush` against a fake backend, and the wording by itself. `fetch` is replaced by
 * a function that records each request and answers from a table, so a test changes `answers`
 * before the call and reads `requests` after it.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { sendAdminPush } from './admin-push.ts'
import { buildAdminPushMessage } from './admin-push-texts.ts'

const requests: { method: string; path: string; body?: Record<string, unknown> }[] = []
/** What the backend answers, by a part of the address. */
let answers: Record<string, unknown>

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Emptied in place, because the fake `fetch` pushes into this same array.
  requests.length = 0
  answers = {
    '/tournaments': [{ clan_id: 'club' }],
    '/clans': [{ don_player_id: 'head', name: 'Полночь' }],
    '/send-push-notification': { sent: 1, failed: 0, staleEndpoints: ['https://push.example/a?b=1'] },
  }
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit = {}) => {
    // Drops everything up to `/v1`, which leaves the path with its query, such as `/clans?…`.
    const path = address.replace(/^.*\/v1/, '')
    requests.push({ method, path, body: body ? JSON.parse(String(body)) : undefined })
    // The first key that the path begins with wins; an address without an answer gets an empty
    // list, like a query that finds no rows.
    return Response.json(Object.entries(answers).find(([part]) => path.startsWith(part))?.[1] ?? [])
  })
})

const registration = { event: 'new_registration', tournamentName: 'Турбо', playerName: 'Барон' } as const

it('finds the head of the club and forgets devices that are gone', async () => {
  expect(await sendAdminPush({ tournamentId: 't' }, { ...registration, tournamentId: 't' })).toBe(true)
  // Polled, as the fourth request may still be on its way when `sendAdminPush` has resolved.
  await expect.poll(() => requests).toHaveLength(4)
  // The first two requests look up the tournament and its club; the third is the push, for the
  // head alone.
  expect(requests[2]?.body).toEqual({
    clubId: 'club',
    title: '📝 Новая регистрация (Полночь)',
    body: 'Барон зарегистрировался на «Турбо»',
    playerIds: ['head'],
    data: {
      event: 'new_registration',
      tournamentId: 't',
      url: '/club-admin?club=club&tab=tournaments&tournament=t&section=players',
    },
  })
  // The endpoint is an address with a query of its own, so it must arrive escaped: a bare `?`, `&`
  // or `=` in it could be read as part of the outer query.
  expect(requests[3]).toMatchObject({
    method: 'DELETE',
    path: '/push_subscriptions?endpoint=eq.https%3A%2F%2Fpush.example%2Fa%3Fb%3D1',
  })
})

// Each case breaks one link of the chain from tournament to club to head.
it.each<[string, () => void]>([
  ['the tournament has no club', () => Object.assign(answers, { '/tournaments': [{ clan_id: null }] })],
  ['the club has no head', () => Object.assign(answers, { '/clans': [{ don_player_id: null }] })],
])('sends nothing when %s', async (_, arrange) => {
  arrange()
  expect(await sendAdminPush({ tournamentId: 't' }, registration)).toBe(false)
  // Looks at POST requests alone, since the look-ups before the break are allowed.
  expect(requests.filter(({ method }) => method === 'POST')).toEqual([])
})

// Neither message has a player's name or minutes, so the fallbacks show: «Игрок» for the name and
// 60 for the time.
it('has words also where a name or a time is missing', () => {
  const message = { tournamentName: 'Турбо' }
  expect(buildAdminPushMessage({ ...message, event: 'addon_request' }).body).toBe(
    'Игрок запросил доп. набор в «Турбо»',
  )
  expect(buildAdminPushMessage({ ...message, event: 'tournament_reminder' }).body).toContain('через 60 минут')
})

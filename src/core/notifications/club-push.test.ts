/*
 * Runs the club push senders against a stubbed backend, member list and `fetch`, and compares the
 * request bodies they produce. `words` is what the stubbed query answers, and `pushed` collects
 * the parsed bodies. Both are reset before each test, so a test has to set `words` before it
 * sends.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { sendClubPush, sendPersonalPushes } from './club-push.ts'
import { type ClubPushEvent, type ClubWords, fillTemplate, templateOf } from './club-push-texts.ts'

/** What the club has worded itself. */
let words: ClubWords | null
vi.mock('../backend/backend-client.ts', () => {
  // `select` and `eq` return the query itself, so a chain of them can end in `maybeSingle`.
  // `words` is read at that call, which lets a test change it after the mock is set up.
  const query = { select: () => query, eq: () => query, maybeSingle: async () => ({ data: words }) }
  return { backendClient: { from: () => query } }
})
/** The club's active members. */
vi.mock('../backend/all-rows.ts', () => ({
  readAllRows: async () => [{ player_id: 'a' }, { player_id: 'b' }],
}))

const pushed: Record<string, unknown>[] = []

beforeEach(() => {
  words = null
  pushed.length = 0
  vi.stubGlobal('localStorage', { getItem: () => null })
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    pushed.push(JSON.parse(String(body)))
    // The counts are fixed, whoever is named in the request.
    return Response.json({ sent: 2, failed: 0 })
  })
})

it.each<[ClubPushEvent, string]>([
  [
    { event: 'tournament_results', tournamentName: 'Турбо $&', position: 3, totalPlayers: 18 },
    'Вы заняли 3 место из 18 в «Турбо $&»!',
  ],
  [{ event: 'rating_change', ratingBefore: 1450, ratingAfter: 1432 }, '1450 → 1432 (-18 RPS) после «»'],
  [{ event: 'rating_change', ratingBefore: 5, ratingAfter: 5 }, '5 → 5 (+0 RPS) после «»'],
  [{ event: 'tournament_gameday', tournamentName: 'Турбо' }, '«Турбо» начнётся в сегодня. Не пропустите!'],
])('words %j', (event, body) => {
  expect(fillTemplate(templateOf(event.event, null), event).body).toBe(body)
})

it('a club words what it likes, and the rest stays', async () => {
  words = { tournament_results_title: 'Ура', tournament_results_body: '{name}' }
  const about = { tournamentName: 'Турбо', tournamentId: 't' }
  await sendPersonalPushes('club', [
    { playerId: 'a', event: { event: 'tournament_results', ...about } },
    { playerId: 'a', event: { event: 'rating_change', ...about } },
  ])
  // `toMatchObject` ignores further fields, so `event` and `tournamentId` in the data aren't
  // compared here.
  const data = { url: '/club/club?tab=results&tournamentId=t' }
  expect(pushed).toMatchObject([
    {
      clubId: 'club',
      messages: [{ title: 'Ура', body: 'Турбо', data }, { title: '📊 Обновление рейтинга' }],
    },
  ])
})

it('reaches the active members, or those who are named', async () => {
  const event = { event: 'tournament_new' } as const
  expect(await sendClubPush('club', event)).toEqual({ sent: 2, failed: 0 })
  await sendClubPush('club', event, { targetPlayerIds: ['c', 'd'], excludePlayerIds: ['d'] })
  await sendClubPush('club', event, { excludePlayerIds: ['a', 'b'] })
  // Three calls leave two requests. In the second, `d` is both named and excluded, which leaves
  // `c`; the third excludes both active members, and with nobody left nothing is sent.
  expect(pushed.map(({ playerIds }) => playerIds)).toEqual([['a', 'b'], ['c']])
  vi.stubGlobal('fetch', async () => Response.json({ error: 'Слишком много уведомлений' }, { status: 429 }))
  await expect(sendClubPush('club', event)).rejects.toThrow('Слишком много уведомлений')
})

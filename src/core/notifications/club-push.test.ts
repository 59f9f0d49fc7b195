import { beforeEach, expect, it, vi } from 'vitest'
import { fillPushTemplate, savePlayerPushSettings, sendClubPush } from './club-push.ts'
import type { ClubPushEvent } from './club-push-texts.ts'

vi.mock('../backend/backend-client.ts', () => ({ backendClient: {} }))
/** The club's active members. */
vi.mock('../backend/all-rows.ts', () => ({
  readAllRows: async () => [{ player_id: 'a' }, { player_id: 'b' }],
}))

const stored = new Map<string, string>()
const pushed: { playerIds: string[] }[] = []

beforeEach(() => {
  stored.clear()
  pushed.length = 0
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    pushed.push(JSON.parse(String(body)))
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
  [{ event: 'other' as never }, 'Новое уведомление'],
])('words %j', (event, body) => {
  expect(fillPushTemplate(event).body).toBe(body)
})

it('a club words what it likes, and the rest stays', () => {
  stored.set('player_push_templates_club', '{"tournament_new":{"title":"Ура","body":"{name}"}}')
  expect(fillPushTemplate({ event: 'tournament_new', tournamentName: 'Турбо' }, 'club')).toEqual({
    title: 'Ура',
    body: 'Турбо',
  })
  expect(fillPushTemplate({ event: 'tournament_results' }, 'club').title).toBe('🏅 Результаты турнира')
})

it('reaches the active members, or those who are named, as long as the club wants it', async () => {
  const event = { event: 'tournament_new' } as const
  expect(await sendClubPush('club', event)).toEqual({ sent: 2, failed: 0 })
  await sendClubPush('club', event, { targetPlayerIds: ['c', 'd'], excludePlayerIds: ['d'] })
  await sendClubPush('club', event, { excludePlayerIds: ['a', 'b'] })
  savePlayerPushSettings('club', { events: { tournament_new: false } as never })
  expect(await sendClubPush('club', event)).toEqual({ sent: 0, failed: 0 })
  expect(pushed.map(({ playerIds }) => playerIds)).toEqual([['a', 'b'], ['c']])
})

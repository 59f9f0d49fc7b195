/*
 * Lets the tests prepare and inspect data through the backend's HTTP interface instead of clicking
 * through screens. A sign-in yields a token, signInToBackend binds it into read, write and change,
 * and the helpers for tournaments, levels and entries take the resulting object or its write. The
 * paths are relative, so the request context that is passed in needs a base URL.
 */
import { type APIRequestContext, expect } from '@playwright/test'
import { readSettings } from '../backend/server/settings.ts'

const { backendAnonKey: apikey, demoPassword: password } = readSettings()

/**
 * The password is shared by the people of the demo, so it also serves to sign in others than the
 * administrator.
 */
export const ADMINISTRATOR = { email: 'admin@tavrello.local', password }

export async function openSession(request: APIRequestContext, email: string, password: string) {
  const answer = await request.post('/auth/v1/token?grant_type=password', {
    headers: { apikey },
    data: { email, password },
  })
  // The body of the answer is the message of the assertion, so a refused sign-in shows the
  // backend's reason.
  expect(answer.ok(), await answer.text()).toBe(true)
  // The origin is taken from the address that answered, since the request itself names just a
  // path.
  return { session: await answer.json(), origin: new URL(answer.url()).origin }
}

/** Opens with the link of the letter that it brings. */
export async function addAccount(request: APIRequestContext, name: string, email: string, password: string) {
  const data = { email, password, data: { display_name: name, full_name: name } }
  const answer = await request.post('/auth/v1/signup', { headers: { apikey }, data })
  expect(answer.ok(), await answer.text()).toBe(true)
}

/** The backend as the demo's administrator sees it. */
export async function signInToBackend(request: APIRequestContext) {
  const { session } = await openSession(request, ADMINISTRATOR.email, ADMINISTRATOR.password)
  const { access_token, user } = session
  // The Prefer header makes the backend return the rows it wrote; without it write would have no
  // new id to hand over and change nothing to count.
  const headers = { apikey, Authorization: `Bearer ${access_token}`, Prefer: 'return=representation' }
  return {
    accountId: user.id as string,
    read: async (path: string) => (await request.get(`/rest/v1/${path}`, { headers })).json(),
    async write(path: string, data: object) {
      const answer = await request.post(`/rest/v1/${path}`, { headers, data })
      expect(answer.ok(), await answer.text()).toBe(true)
      // An empty body gives an empty string, because parsing it as JSON would throw.
      return (await answer.text()) && answer.json()
    },
    async change(path: string, data: object) {
      const answer = await request.patch(`/rest/v1/${path}`, { headers, data })
      // Exactly one row must have changed: a filter that matches none yields an empty list and
      // fails here, and so does one that matches two.
      expect(await answer.json()).toHaveLength(1)
    },
  }
}

type Backend = Awaited<ReturnType<typeof signInToBackend>>

/** A tournament of the demo's club that begins now. */
export async function addTournament({ read, write }: Backend, name: string, more: object = {}) {
  // Reads come back as a list of rows, from which the first is taken.
  const [club] = await read('clans?name=eq.Полночь&select=id')
  // The fields in more are spread last, so they replace the defaults: publishTournament moves
  // start_time an hour ahead that way.
  const [tournament] = await write('tournaments', {
    name,
    clan_id: club.id,
    start_time: new Date().toISOString(),
    status: 'registration',
    starting_chips: 10_000,
    ...more,
  })
  return tournament as { id: string; clan_id: string }
}

/** A published tournament of the demo's club that begins in an hour and takes entries. */
export const publishTournament = (backend: Backend, name: string, more: object = {}) =>
  addTournament(backend, name, {
    start_time: new Date(Date.now() + 3_600_000).toISOString(),
    registration_open: true,
    is_published: true,
    tournament_format: 'freezeout',
    participation_fee: 100,
    ...more,
  })

/** Levels of twenty minutes: 100/200, then twice as much each time. */
export const writeLevels = (write: Backend['write'], tournament_id: string, count = 1) =>
  write(
    'blind_levels',
    Array.from({ length: count }, (_, index) => ({
      tournament_id,
      level: index + 1,
      small_blind: 100 * 2 ** index,
      big_blind: 200 * 2 ** index,
      duration: 1200,
    })),
  )

/** As «Подтвердить всех» does: everybody who has entered plays, with these stacks if they matter. */
export async function confirmEntries({ read, write }: Backend, tournament: string, stacks: number[] = []) {
  // Ordered by time of entry, so that the first stack goes to whoever entered first.
  const entries: { id: string; player_id: string }[] = await read(
    `tournament_registrations?select=id,player_id&tournament_id=eq.${tournament}&status=eq.registered&order=created_at`,
  )
  // An entry beyond the end of stacks gets undefined chips, which JSON leaves out: with two
  // entries and stacks of [5000], the second is sent without chips.
  await write('rpc/change_entries', {
    p_tournament_id: tournament,
    p_changes: entries.map(({ id }, index) => ({
      id,
      seen: { status: 'registered' },
      changes: { status: 'playing', chips: stacks[index] },
    })),
  })
  // These are the rows as read before the change, for the ids of entries and players.
  return entries
}

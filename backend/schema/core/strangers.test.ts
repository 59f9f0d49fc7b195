/*
 * Puts the same questions to one backend as different callers and compares who gets rows, to pin
 * down who may read hidden clubs, drafts, spending and unpublished articles. Two tables of
 * questions, one about the club and one about its tournament, go through namesOfRead, which
 * reduces the answers to the names of those that brought something. The tests share one club and
 * the same clients, so whatever a test opens, invites or signs in has to be undone before the next
 * one starts.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestBackend, type TestClient } from '../../server/testing.ts'

// A hidden club with a draft in which somebody stands, and who asks: a visitor, the head of another club, and its own
// member.

const backend = await startTestBackend()
afterAll(() => backend.close())
const { accounts, database, clients, players } = backend

let club: string
let tournament: string

beforeAll(async () => {
  club = await database.foundClub('Тихий')
  // Gives the staff account a club of its own, so that its empty answers show that heading one
  // club opens nothing in another.
  await database.foundClub('Чужой', players.staff)
  // The values of is_published and status are left to their defaults, from which the test of
  // drafts sets out.
  tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, participation_fee) values ($1, 'Черновик', now(), 5000)`,
    [club],
  )
  // The name contains the word that search_players is asked for below.
  const entrant = await database.insert(`insert into players (name) values ('Тайный гость')`)
  // Here unnest makes one membership for each id in the array: the entrant, and the player who
  // later asks as a member.
  await database.run('insert into clan_members (clan_id, player_id) select $1, unnest($2::uuid[])', [
    club,
    [entrant, players.player],
  ])
  await database.run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    tournament,
    entrant,
  ])
  // Like the rows around it, this one gives a question something to find. Without it an empty
  // answer could mean that nothing is there, not that the caller may not see it.
  await database.run('insert into blind_levels (tournament_id, level, big_blind) values ($1, 1, 200)', [
    tournament,
  ])
  await database.run(
    `insert into club_content (clan_id, content_type, content_key, content_value) values ($1, 'contact', 'phone', '+7')`,
    [club],
  )
  await database.run('insert into clan_seo (clan_id) values ($1)', [club])
  await database.run('insert into club_ratings (clan_id, player_id, games_played) values ($1, $2, 3)', [
    club,
    entrant,
  ])
})

/**
 * Functions, so that one question can be put by any client. They also read club and tournament at
 * the moment of asking; built as finished queries here, they would hold undefined, since beforeAll
 * has not run yet.
 */
const ofClub: Record<string, (client: TestClient) => PromiseLike<{ data: unknown[] | null }>> = {
  record: (client) => client.from('clans').select().eq('id', club),
  'head of its page': (client) => client.from('clan_seo').select().eq('clan_id', club),
  contacts: (client) => client.from('club_content').select().eq('clan_id', club),
  members: (client) => client.from('clan_members').select().eq('clan_id', club),
  ratings: (client) => client.from('club_ratings').select().eq('clan_id', club),
  'found members': (client) => client.rpc('search_players', { p_sought: 'Тайный', p_club_id: club }),
  ranking: (client) => client.rpc('get_leaderboard', { p_clan_id: club }),
  'clubs of a player': (client) => client.rpc('get_player_clubs', { p_player_id: players.player }),
}
const ofTournament: typeof ofClub = {
  record: (client) => client.from('tournaments').select().eq('id', tournament),
  entries: (client) => client.from('tournament_registrations').select().eq('tournament_id', tournament),
  counts: (client) => client.from('tournament_counts').select().eq('tournament_id', tournament),
  levels: (client) => client.from('blind_levels').select().eq('tournament_id', tournament),
}

/** What the caller gets anything of. */
async function namesOfRead(questions: typeof ofClub, client: TestClient) {
  // The questions go out together, but Promise.all keeps their order, so the result can be
  // compared with Object.keys. An error leaves data null and counts as nothing read, just like an
  // empty list; flat() then removes the empty arrays.
  const answers = await Promise.all(
    Object.entries(questions).map(async ([name, ask]) => ((await ask(client)).data?.length ? name : [])),
  )
  return answers.flat()
}

test('a hidden club stands in no list, keeps its people and pages to its members, and opens them once it shows itself', async () => {
  const all = Object.keys(ofClub)
  const asked = () =>
    Promise.all([clients.visitor, clients.staff, clients.player].map((client) => namesOfRead(ofClub, client)))
  // In the order of asking: a visitor, the head of another club, a member.
  expect(await asked()).toEqual([[], [], all])
  await database.run('update clans set is_public = true where id = $1', [club])
  expect(await asked()).toEqual([all, all, all])
  // The tests below start from a hidden club again.
  await database.run('update clans set is_public = false where id = $1', [club])
})

test('whoever has the address of a hidden club finds it, and nobody can try them all', async () => {
  await database.run(`update clans set subdomain = 'quiet' where id = $1`, [club])
  const open = async (client: TestClient, p_subdomain: string) =>
    (await client.rpc('open_club', { p_subdomain })).data
  expect(await clients.visitor.rpc('open_club', { p_id: club })).toMatchObject({
    data: { name: 'Тихий', door: null },
  })
  expect(await open(clients.staff, 'quiet')).toMatchObject({ name: 'Тихий', clan_seo: { clan_id: club } })
  // A near miss is answered with null and not with an error; it is also the one try that gets
  // counted below.
  expect(await open(clients.staff, 'quite')).toBeNull()
  await database.run(
    `insert into clan_legal_documents (clan_id, doc_type, content_md) values ($1, 'offer_agreement', 'Правила')`,
    [club],
  )
  // The table stays closed to a stranger, while missing_consents hands him the text that he has to
  // accept.
  expect((await clients.staff.from('clan_legal_documents').select()).data).toEqual([])
  const wanted = await clients.staff.rpc('missing_consents', { p_clan_id: club })
  expect(wanted.data).toMatchObject([{ content_md: 'Правила', version: 1 }])
  // Only addresses that no club has count, and where many were tried, the hall's own club is found all the same.
  const tried = async () =>
    (await database.run(`select used from app.quotas where key like 'addresses tried from%'`)).rows
  // Three calls went before: by id, 'quiet' and 'quite'. The first two found a club, so 1 is
  // counted and not 3.
  expect(await tried()).toEqual([{ used: 1 }])
  await database.run(`insert into clans (name, subdomain, is_public) values ('Тайный', 'secret', false)`)
  // Sets the count by hand instead of making 200 calls. The pattern is shorter than the one above,
  // so it also covers counters whose keys go on in another way.
  await database.run(`update app.quotas set used = 200 where key like 'addresses tried%'`)
  // Whoever has made dozens of accounts has tried no less with them.
  for (const client of [clients.staff, clients.player, clients.visitor])
    expect((await client.rpc('open_club', { p_subdomain: 'secret' })).error?.code).toBe('PT429')
  expect(await open(clients.staff, 'quiet')).toMatchObject({ name: 'Тихий' })
  // With its creation moved back to 2020, the same account opens the address that it was refused a
  // moment ago: the limit takes the age of an account into account.
  await database.run(`update auth.users set created_at = '2020-01-01' where id = $1`, [accounts.staff])
  expect(await open(clients.staff, 'secret')).toMatchObject({ name: 'Тайный' })
})

test('whoever is asked into a hidden club reads who asks; a guest who looks at it belongs to it no more than before', async () => {
  // Where the club can't be read, maybeSingle gives null without an error, so the name comes out
  // undefined.
  const name = async (client: TestClient) =>
    (await client.from('clans').select('name').eq('id', club).maybeSingle()).data?.name
  await database.run('insert into clan_invitations (clan_id, player_id) values ($1, $2)', [
    club,
    players.staff,
  ])
  expect([await name(clients.staff), await name(clients.visitor)]).toEqual(['Тихий', undefined])
  // Otherwise staff would go on reading the club as somebody invited, while the tests below take
  // them for a stranger.
  await database.run('delete from clan_invitations')

  const guest = clients.visitor
  // This signs in the shared visitor client itself, which is why the test has to end with signOut:
  // later tests need it without an account.
  await guest.auth.signInAnonymously({ options: { data: { display_name: 'Гость' } } })
  const { data } = await guest.rpc('create_player_safe', { p_name: 'Гость' })
  const own = { p_player_id: String((data?.player as { id: string } | null)?.id), p_clan_id: club }
  // The call succeeds and still makes no member of the guest: his own insert is refused with
  // 42501, the Postgres code for lacking rights, and the club's name stays unreadable.
  expect((await guest.rpc('ensure_club_membership', own)).error).toBeNull()
  const joined = await guest.from('clan_members').insert({ clan_id: club, player_id: own.p_player_id })
  expect([joined.error?.code, await name(guest)]).toEqual(['42501', undefined])
  await guest.auth.signOut({ scope: 'local' })
})

test('a draft is read by those who run it; later by the club’s own people, whoever has a link, and everybody once the club shows itself', async () => {
  const all = Object.keys(ofTournament)
  const asked = () =>
    Promise.all(
      [clients.visitor, clients.staff, clients.player, clients.owner].map((client) =>
        namesOfRead(ofTournament, client),
      ),
    )
  // Asks the REST address directly, with the tournament's id in the x-named header in place of a
  // signed-in client. An error would come as an object, whose length is undefined, so it can't
  // pass for a count of 0 or 1.
  const byLink = async (table: string) => {
    const headers = { 'x-named': tournament }
    const rows = await (await backend.ask(`rest/v1/${table}`, { headers })).json()
    return rows.length
  }
  // The last caller is the club's owner; the member before him gets nothing of a draft either.
  expect(await asked()).toEqual([[], [], [], all])
  expect(await byLink('tournaments')).toBe(0)
  const { data: others } = await clients.visitor.rpc('search_players', { p_tournament_id: tournament })
  expect(others).toEqual([])
  // Two ways out of being a draft. The second sets is_published back to false, which shows that a
  // running tournament is readable by its status alone.
  for (const change of ['is_published = true', "is_published = false, status = 'running'"]) {
    await database.run('delete from live_changes')
    await database.run(`update tournaments set ${change} where id = $1`, [tournament])
    expect(await asked()).toEqual([[], [], all, all])
    const entries = 'tournament_registrations?select=player:players(name)'
    expect(await Promise.all(['tournaments', 'blind_levels', entries].map(byLink))).toEqual([1, 1, 1])
  }
  await database.run('update clans set is_public = true where id = $1', [club])
  expect(await asked()).toEqual([all, all, all, all])
  await database.run('update clans set is_public = false where id = $1', [club])
})

test('who spent how much is for the staff of the club', async () => {
  // A failed call would give undefined, so the 0 for the first two means an answer with an empty
  // list.
  const spenders = async (client: TestClient) =>
    (await client.rpc('get_top_spenders', { p_clan_id: club })).data?.length
  expect(await Promise.all([clients.staff, clients.player, clients.owner].map(spenders))).toEqual([0, 0, 1])
})

test('drafts of articles are read by editors alone', async () => {
  const posts = [
    { id: 'out', title: 'Вышла', is_published: true },
    { id: randomUUID(), title: 'Ждёт', is_published: false },
  ]
  // Both posts lie in one JSON value of one row, so the draft can't be kept back by hiding rows
  // alone.
  await clients.admin.rpc('save_page_content', {
    p_page_slug: 'blog',
    p_items: [{ content_key: 'posts', content_value: JSON.stringify(posts), content_type: 'json' }],
  })
  // Joins the table's answer and the procedure's in one string, so a draft that slips out through
  // either is noticed.
  const read = async (client: TestClient) =>
    JSON.stringify([await client.from('cms_content').select(), await client.rpc('blog_posts')])
  expect(await read(clients.visitor)).toContain('Вышла')
  expect(await read(clients.player)).not.toContain('Ждёт')
  expect(await read(clients.admin)).toContain('Ждёт')
})

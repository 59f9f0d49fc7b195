/*
 * Tests what a club's members and its Telegram channel hear about a tournament: that it opens,
 * that it begins at another time, and how it ended. Changes to tournaments leave news in a queue;
 * the tests bring them about as an owner or a staff member would, and then told runs the queue
 * through tend and returns the pushes as sorted, readable lines. A local service takes Telegram's
 * place and keeps its requests in telegram.asked. Where a delay matters, the tests move due_at,
 * announced_at or created_at in the database instead of waiting. Tournaments, outbox and
 * Telegram's requests are emptied before each test, while the club and its members stay.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { tellShortStart } from '../../../src/ui/text/place-time.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'
import { openOutsideService } from './outside-service.ts'

/**
 * The address is in the environment before the backend starts, so the local service gets the posts
 * from the beginning.
 */
const telegram = await openOutsideService(() => ({ body: { ok: true } }))
vi.stubEnv('TELEGRAM_API_URL', telegram.url)

let kit: TestBackend
let owner: TestClient
let club: string

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  club = await kit.database.foundClub('Полночь')
  await kit.clients.player.rpc('join_club', { p_clan_id: club })
  await kit.clients.staff.rpc('join_club', { p_clan_id: club })
  await kit.database.run(
    `insert into clan_secrets (clan_id, telegram_bot_token, telegram_channel_id) values ($1, '1:token', '@club')`,
    [club],
  )
  await kit.database.run('update clans set auto_post_results = true where id = $1', [club])
})
afterAll(async () => {
  vi.unstubAllEnvs()
  telegram.close()
  await kit.close()
})
beforeEach(async () => {
  await kit.database.run('delete from tournaments')
  await kit.database.run('delete from outbox')
  // Emptied in place, since the service keeps adding to this same array.
  telegram.asked.length = 0
})

const tend = () => kit.clients.service.functions.invoke('tend-queues')
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

/** What has gone out since the last look: to whom, and the words. */
async function told() {
  // Two servers, or one that is slow, may look at the same time.
  await Promise.all([tend(), tend()])
  // A third run after both have ended: whatever they failed to mark as done would go out again
  // here and show up as a doubled line.
  await tend()
  const { rows } = await kit.database.run<{ recipient: string; body: string }>(
    'delete from outbox returning recipient, body',
  )
  // The outbox holds player ids separated by spaces; turned back into the names in kit.players
  // they make lines such as «player staff: …».
  const nameOf = (id: string) => Object.entries(kit.players).find(([, player]) => player === id)?.[0]
  return rows
    .map(({ recipient, body }) => `${recipient.split(' ').map(nameOf).sort().join(' ')}: ${body}`)
    .sort()
}

/**
 * Saved by the owner, 30 hours ahead and unpublished unless settings, spread last, say otherwise.
 * Returns the id.
 */
async function make(settings: object) {
  const p_settings = {
    clan_id: club,
    name: 'Турбо',
    start_time: inHours(30),
    status: 'scheduled',
    is_published: false,
    ...settings,
  }
  return String((await owner.rpc('save_tournament', { p_settings }).throwOnError()).data)
}

const set = (id: string, changes: object) =>
  owner.from('tournaments').update(changes).eq('id', id).throwOnError()

/** By the owner himself, who knows it. */
const OPENED = [expect.stringMatching(/^player staff: «Турбо» — .*Регистрация открыта!$/)]

it.each<[string, () => Promise<unknown>]>([
  ['with its switch in the editor', () => make({ is_published: true })],
  ['on its card', async () => set(await make({}), { is_published: true, status: 'registration' })],
  [
    'among the results',
    async () => owner.rpc('publish_tournament', { tournament_id_param: await make({}) }).throwOnError(),
  ],
  ['a little late', () => make({ is_published: true, start_time: inHours(-1) })],
])('tells of a tournament that is published %s, once', async (_, publish) => {
  await publish()
  expect(await told()).toEqual(OPENED)
  // Hidden and shown again straight in the database, it is not news a second time.
  await kit.database.run('update tournaments set is_published = false')
  await kit.database.run('update tournaments set is_published = true')
  expect(await told()).toEqual([])
})

it('tells of none that nobody can enter, and of those that are hidden before once they are back', async () => {
  await make({ is_published: true, start_time: inHours(-20) })
  await make({ is_published: true, status: 'cancelled' })
  await make({ is_published: true, is_archived: true })
  await kit.database.run(
    `insert into tournaments (name, start_time, is_published) values ('Кубок', now() + interval '1 day', true)`,
  )
  // An announced_at sent along by the owner doesn't pass for having told: once the tournament is
  // back, the members still hear of it.
  const hidden = await make({ is_published: true, announced_at: inHours(0) })
  await set(hidden, { is_published: false })
  expect(await told()).toEqual([])
  await set(hidden, { is_published: true })
  expect(await told()).toEqual(OPENED)
})

it('tells again what was under way when a server ended, and gives up then', async () => {
  await make({ is_published: true })
  // Takes the news without sending any, as a server would that ended in between. While it is held,
  // told finds nothing; once due_at has passed, it is there again.
  const take = async () => (await kit.clients.service.rpc('take_tournament_news').throwOnError()).data
  const letTimePass = () =>
    kit.database.run("update tournament_news set due_at = now() - interval '1 second'")
  expect(await take()).toHaveLength(1)
  expect(await told()).toEqual([])
  await letTimePass()
  expect(await told()).toEqual(OPENED)

  await kit.database.run('delete from tournaments')
  await make({ is_published: true })
  // Two takes find the news and the third doesn't, so after two tries it is given up.
  for (const tries of [1, 1, 0]) {
    expect(await take()).toHaveLength(tries)
    await letTimePass()
  }
})

it('rings once for all that a club opens within minutes, and again for what begins at another time', async () => {
  const passMinutes = () =>
    kit.database.run(`update tournaments set announced_at = now() - interval '6 minutes'
    where announced_at is not null`)
  const first = await make({ is_published: true })
  expect(await told()).toEqual(OPENED)
  // Made from the latest to the earliest, so that the push shows it picks by start: «Через 31»,
  // made last, is named and the other two are counted.
  for (const hours of [33, 32, 31])
    await make({ is_published: true, name: `Через ${hours}`, start_time: inHours(hours) })
  expect(await told()).toEqual([])
  await passMinutes()
  expect(await told()).toEqual([expect.stringMatching(/^player staff: «Через 31» .*\nИ ещё 2 турнира$/)])

  await passMinutes()
  // Half an hour later isn't worth a push, but a day later is, and that one waits while the
  // tournament is hidden. It gives just the new time, without the words about registration.
  await set(first, { start_time: inHours(30.5) })
  expect(await told()).toEqual([])
  await set(first, { is_published: false, start_time: inHours(54) })
  expect(await told()).toEqual([])
  await set(first, { is_published: true })
  expect(await told()).toEqual([expect.stringMatching(/^player staff: «Турбо» — \S+ \S+ \d\d:\d\d$/)])
  await passMinutes()
  expect(await told()).toEqual([])
})

it('tells the head what others open, and not those', async () => {
  await kit.database.run(`update clan_members set role = 'admin' where clan_id = $1 and player_id = $2`, [
    club,
    kit.players.staff,
  ])
  const id = await make({})
  await kit.clients.staff.from('tournaments').update({ is_published: true }).eq('id', id).throwOnError()
  expect(await told()).toEqual([
    'owner: «Турбо» успешно опубликован и открыт для регистрации',
    expect.stringMatching(/^player: «Турбо»/),
  ])
})

it('tells when play has begun, where that was before its time', async () => {
  const id = await make({ is_published: true })
  await owner.rpc('start_tournament', { tournament_id_param: id }).throwOnError()
  await set(id, { registration_open: true })
  // The table holds just this tournament. The planned start is 30 hours away, so the line can
  // agree only if it is told from started_at.
  const { rows } = await kit.database.run<{ started_at: string }>('select started_at from tournaments')
  const begun = tellShortStart({ start_time: String(rows[0]?.started_at) })
  expect(await told()).toContain(`player staff: «Турбо» — ${begun}. Регистрация открыта!`)
})

/** An evening in which the owner has won over the player, and somebody whom the club has only noted. */
async function play(settings: object = {}) {
  const id = await make({ is_published: true, name: 'Вечер', start_time: inHours(-4), ...settings })
  // Counts the opening as told, so that the results are all the news there is.
  await kit.database.run(`update tournaments set announced_at = now() where id = $1`, [id])
  const noted = await kit.database.insert(`insert into players (name) values ('Гость')`)
  const { owner: winner, player } = kit.players
  // Chips decide the places: 900 for the owner, 500 for the player and 100 for the guest, who has
  // no account and so gets no push.
  await kit.database.run(
    `insert into tournament_registrations (tournament_id, player_id, status, chips)
     values ($1, $2, 'playing', 900), ($1, $3, 'playing', 500), ($1, $4, 'playing', 100)`,
    [id, winner, player, noted],
  )
  await owner.rpc('start_tournament', { tournament_id_param: id }).throwOnError()
  return id
}

const rate = (tournament_id: string, more: object = {}) =>
  owner.functions.invoke('calculate-elo', { body: { tournament_id, ...more } })
const complete = (id: string) => owner.rpc('complete_tournament', { tournament_id_param: id }).throwOnError()

const RESULTS = [
  expect.stringContaining('(+195 RPS) после «Вечер»'),
  'owner: Вы заняли 1 место из 3 в «Вечер»!',
  expect.stringContaining('(+105 RPS) после «Вечер»'),
  'player: Вы заняли 2 место из 3 в «Вечер»!',
]

it.each<[string, (id: string) => Promise<unknown>]>([
  ['on its director’s screen', (id) => rate(id, { finish: true, publish: true })],
  ['on the platform’s', async (id) => [await complete(id), await rate(id)]],
])(
  'tells everybody his result and the channel all of them when a tournament ends %s, once',
  async (_, end) => {
    const id = await play()
    // Nobody knows whether the first answer has arrived.
    for (let time = 0; time < 2; time++) await end(id)
    expect(await told()).toEqual(RESULTS)
    expect(telegram.asked.map(({ body }) => body.text)).toEqual([expect.stringContaining('195')])
    await rate(id)
    expect(await told()).toEqual([])
    expect(telegram.asked).toHaveLength(1)
  },
)

it('tells whoever has heard another place the right one, once it is corrected', async () => {
  const id = await play()
  await rate(id, { finish: true, publish: true })
  expect(await told()).toEqual(RESULTS)
  const { rows } = await kit.database.run<{ id: string }>(
    'select id from game_results where tournament_id = $1 order by position',
    [id],
  )
  const correct = (nth: number, p_position: number) =>
    owner
      .rpc('correct_game_result', {
        p_result_id: String(rows[nth]?.id),
        p_position,
        p_elo_change: 9,
        p_others_change: 9,
      })
      .throwOnError()
  // A correction swaps two places. Owner 1, player 2, guest 3 becomes guest 1, player 2, owner 3,
  // and then guest 1, owner 2, player 3. Only this final state is told, once due_at is reached.
  await correct(0, 3)
  await correct(0, 2)
  // He may go on.
  expect(await told()).toEqual([])
  await kit.database.run('update tournament_news set due_at = now()')
  expect((await told()).filter((line) => line.includes('место'))).toEqual([
    'owner: Вы заняли 2 место из 3 в «Вечер»!',
    'player: Вы заняли 3 место из 3 в «Вечер»!',
  ])
})

it('tells his result to whoever has said since that he is the player whom the club has noted', async () => {
  const id = await play()
  await rate(id, { finish: true, publish: true })
  // When the news arose the result belonged to a noted guest; whom to tell is settled when it is
  // sent.
  await kit.database.run(
    `select app.join_players($1, player_id) from game_results where tournament_id = $2 and position = 3`,
    [kit.players.staff, id],
  )
  expect(await told()).toContain('staff: Вы заняли 3 место из 3 в «Вечер»!')
})

it('posts places alone where nobody counts the points, and waits with the rest until they are', async () => {
  const id = await play()
  await complete(id)
  expect(await told()).toEqual([])
  // Aging the news by a minute still brings the players nothing without points, though the channel
  // has its one post by then.
  await kit.database.run(`update tournament_news set created_at = now() - interval '1 minute'`)
  expect(await told()).toEqual([])
  expect(telegram.asked).toHaveLength(1)
  await rate(id, { tells: false })
  expect(await told()).toEqual([])
})

it('rings nobody for an evening that is entered from paper, unless it is asked to', async () => {
  const id = await play({ start_time: inHours(-20) })
  await rate(id, { finish: true, publish: true })
  expect(await told()).toEqual([])
  expect(telegram.asked).toHaveLength(1)
  // The places are turned round and the guest is left out, hence 1 of 2 for the player. With tells
  // the pushes go out although the evening began 20 hours ago.
  const results = [kit.players.player, kit.players.owner].map((player_id, at) => ({
    player_id,
    position: at + 1,
  }))
  await rate(id, { results, tells: true })
  expect(await told()).toContain('player: Вы заняли 1 место из 2 в «Вечер»!')
})

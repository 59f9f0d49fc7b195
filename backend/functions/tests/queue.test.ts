/*
 * Tests who gets a place in a full tournament, how long an offer holds and what the tend-queues
 * function does on each run. One backend serves the whole set, while a new tournament with two
 * registrations and a queue of two is made before each test. The helpers act on that tournament
 * through the shared variable, by way of client calls, and the tests then read the queue back from
 * the database. Time is never waited for: timestamps are moved into the past, and a run of
 * tend-queues then acts on them.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let tournament: string
/**
 * The order matters: they are put in the queue in this order, and the first test expects their
 * messages in it too.
 */
const waiting = ['owner', 'staff'] as const

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
})
afterAll(() => kit.close())

/** Two places are taken, by the player and by somebody else; two more people wait. */
beforeEach(async () => {
  const { database, players, clients } = kit
  // With max_players at 2 and two registrations the tournament starts exactly full, so one removal
  // frees one place.
  tournament = await database.insert(
    `insert into tournaments (name, start_time, status, is_published, max_players)
     values ('Вечерний', now(), 'registration', true, 2)`,
  )
  const other = await database.insert(`insert into players (name) values ('Кто-то')`)
  for (const player of [players.player, other])
    await database.run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
      tournament,
      player,
    ])
  // Both send position 1, yet the tests expect owner ahead of staff. The inserts are therefore
  // awaited one by one; sent together, their order would be open.
  for (const member of waiting)
    await clients[member]
      .from('tournament_queue')
      .insert({ tournament_id: tournament, player_id: players[member], position: 1 })
      .throwOnError()
  // The tests read the outbox without naming a tournament, so whatever earlier tests or this setup
  // put there has to go first.
  await database.run('delete from outbox')
})

/** Who waits, with a mark for those who are offered a place. */
async function queue() {
  // Reads the table directly, past the clients and their rights. An entry with notified_at set
  // gets an exclamation mark, so ['owner!', 'staff'] means that owner has an offer and staff is
  // still waiting.
  const { rows } = await kit.database.run<{ player_id: string; notified_at: string | null }>(
    'select player_id, notified_at from tournament_queue where tournament_id = $1 order by position',
    [tournament],
  )
  const nameOf = (id: string) => waiting.find((member) => kit.players[member] === id)
  return rows.map((row) => `${nameOf(row.player_id)}${row.notified_at ? '!' : ''}`)
}

/**
 * Returns just the data of the answer, since a full tournament is reported there as success: false
 * with a text and not as an error of the call.
 */
const enter = async (member: 'player' | (typeof waiting)[number]) =>
  (
    await kit.clients[member].rpc('register_tournament_safe', {
      p_tournament_id: tournament,
      p_player_id: kit.players[member],
    })
  ).data

/**
 * Gives up one of the two places. It throws on failure, so a test can't go on with a place that
 * was never freed.
 */
const leave = () =>
  kit.clients.player
    .rpc('remove_tournament_registration', { p_tournament_id: tournament, p_player_id: kit.players.player })
    .throwOnError()

/**
 * Runs the function as the service by default; another client is passed to show that it is turned
 * away.
 */
const tend = (client: TestClient = kit.clients.service) => client.functions.invoke('tend-queues')

/**
 * 181 seconds is one more than the three minutes of an offer. Entries without an offer stay as
 * they are, because null minus an interval is null.
 */
const letTimePass = () =>
  kit.database.run(`update tournament_queue set notified_at = notified_at - interval '181 seconds'`)

it('offers a freed place to one after the other, and tells each of them once', async () => {
  await leave()
  // The offer is there before the first run of tend-queues: removing the registration is enough to
  // make it.
  expect(await queue()).toEqual(['owner!', 'staff'])
  await tend()
  // The second run must not send owner's message again; the outbox is compared as a whole below,
  // so a double would show.
  await tend()
  await letTimePass()
  await tend()
  // Owner let his offer lapse and is out of the queue altogether, and the same run passed the
  // place on to staff.
  expect(await queue()).toEqual(['staff!'])
  const { rows } = await kit.database.run('select recipient, subject from outbox order by created_at')
  const subject = '🎰 Место освободилось!'
  expect(rows).toEqual(waiting.map((member) => ({ recipient: kit.players[member], subject })))
  expect((await tend(kit.clients.player)).response?.status).toBe(403)
})

it('tells whoever was to be told when the server ended, and gives him his three minutes', async () => {
  await leave()
  // Calls the database function without the server function around it, so the entry is taken up
  // for telling but no message follows, as when a server stops in between.
  await kit.clients.service.rpc('tend_queues').throwOnError()
  await tend()
  // A run straight afterwards sends nothing, since the entry still counts as being told. "select
  // from" returns rows without columns, so the empty list means no rows.
  expect((await kit.database.run('select from outbox')).rows).toEqual([])
  await kit.database.run(
    `update tournament_queue set notified_at = notified_at - interval '1 hour', told_at = told_at - interval '1 hour'`,
  )
  // The offer is now an hour old and would have lapsed if it ran from its first timestamp. Instead
  // the first run tells owner and his time begins again; the second neither drops him nor writes
  // twice.
  for (let time = 0; time < 2; time++) await tend()
  expect(await queue()).toEqual(['owner!', 'staff'])
  const { rows } = await kit.database.run('select recipient from outbox')
  expect(rows).toEqual([{ recipient: kit.players.owner }])
})

it('forgets what is old also while nobody can be offered a place', async () => {
  const { database } = kit
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  await database.run(
    `insert into outbox (kind, recipient, body, created_at) values ('sms', '+7', 'Код', now() - interval '8 days')`,
  )
  // Makes the offering step fail while the rest of the run can still work. The database is shared
  // with the tests that follow, so the name has to be restored.
  await database.run('alter function tend_queues() rename to missing_tend_queues')
  for (let time = 0; time < 2; time++) expect((await tend()).response?.status).toBe(500)
  await database.run('alter function missing_tend_queues() rename to tend_queues')
  // Two failed runs leave a single log entry: the same failure isn't reported again each time.
  expect(log.mock.calls).toEqual([['[tend-queues] offerPlaces failed:', expect.anything()]])
  log.mockRestore()
  // The message of eight days ago is gone although both runs answered 500, so clearing up doesn't
  // depend on the offering step.
  expect((await database.run('select from outbox')).rows).toEqual([])
  expect((await tend()).error).toBeNull()
})

it('deletes hands after the time that the operator has set, and says so where it is no number of days', async () => {
  const { database } = kit
  const table = await database.insert(`insert into poker_tables (name, closed_at) values ('Стол', now())`)
  await database.run(
    `insert into poker_hands (table_id, completed_at) values ($1, now() - interval '40 days')`,
    [table],
  )
  // Sets the variable, runs tend-queues and returns the status with the number of hands left. The
  // one hand was completed 40 days ago: '1 month' gives 500 and deletes nothing, while '30'
  // deletes it, as 40 is more than 30.
  const handsAfter = async (days: string) => {
    vi.stubEnv('HANDS_KEPT_DAYS', days)
    const { response } = await tend()
    return [response?.status, (await database.run('select from poker_hands')).rows.length]
  }
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await handsAfter('')).toEqual([200, 1])
  expect(await handsAfter('1 month')).toEqual([500, 1])
  expect(await handsAfter('30')).toEqual([200, 0])
  expect(log).toHaveBeenCalledTimes(1)
  log.mockRestore()
  vi.unstubAllEnvs()
})

it('counts places on offer as taken, also where nobody has entered', async () => {
  // Nobody is registered now, so both places go on offer to the two who wait. The counts have no
  // row at all then, and the offers must be readable without one.
  await kit.database.run('delete from tournament_registrations where tournament_id = $1', [tournament])
  await tend()
  const { data } = await kit.clients.visitor
    .from('tournaments')
    .select('tournament_counts(entries), tournament_offers(offered)')
    .eq('id', tournament)
  expect(data).toEqual([{ tournament_counts: [], tournament_offers: [{ offered: 2 }] }])
  // No entries and two offers make two, which is the limit, so the player is refused.
  expect(await enter('player')).toEqual({ success: false, error: 'Tournament is full' })
})

it('keeps the place for whom it was offered, and gives it once', async () => {
  await leave()
  const full = { success: false, error: 'Tournament is full' }
  expect(await enter('player')).toEqual(full)
  // Both ask at the same moment for one place. It goes to owner, who has the offer; staff gets the
  // ordinary refusal and keeps waiting without one.
  expect(await Promise.all([enter('owner'), enter('staff')])).toEqual([{ success: true, error: null }, full])
  expect(await queue()).toEqual(['staff'])
})

it('gives a place that was left to those who wait, not to a friend who is told of it', async () => {
  const { clients, players, database } = kit
  const own = { tournament_id: tournament, player_id: players.player }
  // Deletes the row itself instead of calling remove_tournament_registration, to show that the
  // offer doesn't depend on which way somebody leaves.
  await clients.player.from('tournament_registrations').delete().match(own).throwOnError()
  expect(await enter('player')).toEqual({ success: false, error: 'Tournament is full' })
  expect(await queue()).toEqual(['owner!', 'staff'])
  // Nor is a place free for the first who comes when the director makes room.
  await database.run('update tournaments set max_players = 3 where id = $1', [tournament])
  // One registration and two offers fill the new limit of three, so the added place went to staff
  // at once and was never open.
  expect(await enter('player')).toEqual({ success: false, error: 'Tournament is full' })
  expect(await queue()).toEqual(['owner!', 'staff!'])
})

it('keeps its word for three minutes, whatever the director does meanwhile', async () => {
  const { database, clients } = kit
  // The player plays the director here and needs the admin role for the calls below.
  await database.run(`insert into user_roles (user_id, role) values ($1, 'admin') on conflict do nothing`, [
    kit.accounts.player,
  ])
  await leave()
  const back = (client: TestClient, member: (typeof waiting)[number], p_more_places = 0) =>
    client.rpc('return_to_queue', {
      p_tournament_id: tournament,
      p_player_id: kit.players[member],
      p_more_places,
    })
  const readLimit = async () =>
    (await database.run('select max_players from tournaments where id = $1', [tournament])).rows[0]
  // He gives the place away, takes somebody out by mistake, enters another one beyond the limit, and begins.
  await enter('player')
  await clients.player.from('tournament_queue').delete().eq('player_id', kit.players.owner)
  expect((await back(clients.staff, 'owner')).error?.code).toBe('42501')
  expect((await back(clients.player, 'owner')).error).toBeNull()
  // Owner returns to the front with his offer intact, not to the end of the queue.
  expect(await queue()).toEqual(['owner!', 'staff'])
  const { data } = await clients.player
    .from('tournament_queue')
    .select('id')
    .eq('player_id', kit.players.staff)
    .eq('tournament_id', tournament)
    .single()
  const accept = (client: TestClient, p_more_places?: number) =>
    client.rpc('accept_from_queue', { p_entry_id: data?.id ?? '', p_more_places })
  expect((await accept(clients.staff, 1)).error?.code).toBe('42501')
  expect((await accept(clients.player)).error?.message).toBe('Достигнуто максимальное количество игроков')
  // Read before the limit is raised, to compare with the limit once the entry has been undone.
  const limit = await readLimit()
  expect((await accept(clients.player, 1)).error).toBeNull()
  // The first call took the entry off the queue, so a repeated one finds nobody to enter.
  expect((await accept(clients.player)).error?.message).toBe('Игрока уже нет в очереди')
  await database.run(`update tournaments set status = 'running' where id = $1`, [tournament])
  await tend()
  expect(await queue()).toEqual(['owner!'])
  // The tournament is running and other people were entered meanwhile, but the offer still gets
  // owner in.
  expect(await enter('owner')).toEqual({ success: true, error: null })

  // Whom he has entered waits again in his turn; a push would tell anybody else what the tournament is called.
  for (const _ of ['once', 'sent again']) expect((await back(clients.player, 'staff', -1)).error).toBeNull()
  // Entering added one place and undoing takes one back. The call is sent twice without an error,
  // yet the limit falls once.
  expect(await readLimit()).toEqual(limit)
  // Owner came in by his own offer and not through the director, so there is no entering to undo.
  expect((await back(clients.player, 'owner')).error?.message).toBe('Игрок не ждал в этой очереди')
  expect(await queue()).toEqual(['staff'])
})

it('keeps everybody in his turn while directors change their minds about others', async () => {
  const { clients, players, database } = kit
  const p_tournament_id = tournament
  const idOf = async (member: 'player' | (typeof waiting)[number]) =>
    (
      await clients.service
        .from('tournament_registrations')
        .select('id')
        .match({ tournament_id: tournament, player_id: players[member] })
        .single()
    ).data?.id ?? ''
  // Read while the registration still exists: remove_entries and return_entries both work with
  // this id.
  const p_entry_ids = [await idOf('player')]
  const remove = () => clients.admin.rpc('remove_entries', { p_tournament_id, p_entry_ids }).throwOnError()
  await remove()
  expect(await queue()).toEqual(['owner!', 'staff'])
  await clients.admin.rpc('return_entries', { p_tournament_id, p_entry_ids }).throwOnError()
  // Returning the entry takes the place back, and with it owner's offer, but he stays first.
  expect(await queue()).toEqual(['owner', 'staff'])

  // A place that was given away while it was his to take costs him nothing either.
  await remove()
  const give = (player_id: string, p_more_places = 0) =>
    clients.admin
      .rpc('register_players', { p_tournament_id, p_people: [{ player_id }], p_more_places })
      .throwOnError()
  await give(players.player)
  expect(await queue()).toEqual(['owner!', 'staff'])
  await letTimePass()
  await tend()
  // An offer that lapses normally costs the turn. Here the place had been given to somebody else
  // meanwhile, so owner loses the mark and keeps his position.
  expect(await queue()).toEqual(['owner', 'staff'])

  // Whoever is entered by his name comes from where he waited.
  await give(players.owner, 1)
  expect(await queue()).toEqual(['staff'])
  const undone = { p_tournament_id, p_entry_ids: [await idOf('owner')], p_more_places: -1 }
  // Undoing has to bear being sent twice: the limit goes from 2 to 3 with the entering and back to
  // 2, not to 1.
  for (const _ of ['once', 'sent again']) await clients.admin.rpc('undo_entering', undone).throwOnError()
  expect(await queue()).toEqual(['owner', 'staff'])
  const { rows } = await database.run('select max_players from tournaments where id = $1', [tournament])
  expect(rows).toEqual([{ max_players: 2 }])
})

it('offers places as the director makes room, and while latecomers are taken', async () => {
  const set = (changes: string) =>
    kit.database.run(`update tournaments set ${changes} where id = $1`, [tournament])
  // Runs tend-queues before reading, so the answer is what a visitor sees after a run.
  const isOpen = async () => {
    await tend()
    const { data } = await kit.clients.visitor
      .from('tournaments')
      .select('registration_open')
      .eq('id', tournament)
    return data?.[0]?.registration_open
  }
  await set('max_players = 3')
  await tend()
  expect(await queue()).toEqual(['owner!', 'staff'])

  await set(`tournament_format = 'knockout', reentry_end_level = 2`)
  // Four places against two registrations leave two, one for each who waits. Level 1 is within the
  // re-entry end of 2, so a running tournament still takes people.
  await set(`status = 'running', current_level = 1, max_players = 4`)
  expect(await isOpen()).toBe(true)
  expect(await queue()).toEqual(['owner!', 'staff!'])
  await set('current_level = 3')
  expect(await isOpen()).toBe(false)
  // Somebody had pressed once too often.
  await set('current_level = 2')
  // Level 3 closed registration and going back to 2 opens it again: the end level itself still
  // counts as open.
  expect(await isOpen()).toBe(true)
})

/*
 * Tests the bounds on what accounts may write, and that reads and recounts still work with the
 * largest values that get through. A club and a tournament are set up once, and their ids serve
 * most of the tests. Ordinary requests go through the clients of different accounts, while direct
 * SQL prepares rows or moves the counters in app.quotas close to a limit, which spares the tests
 * thousands of writes. The order matters: counters carry over from test to test, and the test of
 * shares deletes all clubs, so whatever needs the shared club has to run before it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

// Whoever signs up can found a club, and from then on writes into lists that everybody reads.

let kit: TestBackend
const ids: Record<string, string> = {}

beforeAll(async () => {
  kit = await startTestBackend()
  const { clients, players } = kit
  const found = await clients.player.rpc('create_club', { p_name: 'Новый' })
  ids.club = String(found.data)
  const tournament = { clan_id: ids.club, name: 'Вечерний', start_time: '2030-01-01', is_published: true }
  // The fee is the largest four-byte integer, 2147483647. With the two entries made below the fees
  // add up to 4294967294, which such an integer can't hold, so the reads in the first test have to
  // sum in a wider type.
  const made = await clients.player
    .from('tournaments')
    .insert({ ...tournament, tournament_format: 'knockout', participation_fee: 2 ** 31 - 1 })
    .select('id')
    .single()
  ids.tournament = String(made.data?.id)
  for (const p_player_id of [players.player, players.staff])
    await clients.player.rpc('register_tournament_safe', { p_tournament_id: ids.tournament, p_player_id })
})
afterAll(() => kit.close())

it('keeps lists readable that everybody shares', async () => {
  const { player, visitor } = kit.clients
  const long = 'я'.repeat(6000)
  const club = { clan_id: ids.club ?? '', name: 'Турнир', start_time: '2030-01-01' }
  const tournament_id = ids.tournament ?? ''
  // The 3000 players are written by SQL directly, so that the only thing left to refuse further
  // down is their entry into the tournament.
  const { rows: crowd } = await kit.database.run<{ id: string }>(
    `insert into players (clan_id, name) select $1, 'Игрок ' || n from generate_series(1, 3000) as n returning id`,
    [ids.club],
  )
  const writes = {
    'a long name': player.from('players').update({ name: long }).eq('id', kit.players.player),
    'a picture in place of its address': player
      .from('players')
      .update({ avatar_url: long })
      .eq('id', kit.players.player),
    'a long club': player.rpc('create_club', { p_name: long }),
    'a long address': player.from('club_content').insert({
      clan_id: club.clan_id,
      content_type: 'contact',
      content_key: 'address',
      content_value: long,
    }),
    'a long description': player.from('tournaments').insert({ ...club, description: long }),
    'a tournament before all others': player.from('tournaments').insert({ ...club, start_time: '-infinity' }),
    'endless re-entries': player
      .from('tournament_registrations')
      .update({ reentries: 2 ** 31 - 1 })
      .eq('tournament_id', tournament_id),
    'a thousand tournaments': player.from('tournaments').insert(Array(1000).fill(club)),
    'a field of thousands': player
      .from('tournament_registrations')
      .insert(crowd.map(({ id }) => ({ tournament_id, player_id: id }))),
  }
  const codes: Record<string, string | undefined> = {}
  // One write is awaited after another, and only its code is kept, undefined if it went through.
  // Comparing all the codes at once names each limit that didn't hold.
  for (const [what, write] of Object.entries(writes)) codes[what] = (await write).error?.code
  // P0001 is an exception raised in database code and 23514 a violated check constraint. PostgREST
  // answers PT429 with the HTTP status 429, too many requests.
  expect(codes).toEqual({
    'a long name': 'P0001',
    'a picture in place of its address': 'P0001',
    'a long club': 'P0001',
    'a long address': 'P0001',
    'a long description': 'P0001',
    'a tournament before all others': '23514',
    'endless re-entries': '23514',
    'a thousand tournaments': 'PT429',
    'a field of thousands': 'P0001',
  })

  await kit.database.run('insert into game_results (tournament_id, player_id, position) values ($1, $2, 1)', [
    ids.tournament,
    kit.players.staff,
  ])
  // Two bounties of 2147483647 for the same player make a sum beyond a four-byte integer, as the
  // fees do.
  await kit.database.run(
    `insert into knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps)
     select $1, $2, $3, 2147483647 from generate_series(1, 2)`,
    [ids.tournament, kit.players.staff, kit.players.player],
  )
  // These reads meet the extreme values written above. A sum that overflowed would come back as an
  // error instead of rows.
  const reads = [
    visitor.from('tournaments_display').select('total_rps_pool'),
    visitor.from('tournament_counts').select(),
    visitor.rpc('get_player_results', { p_player_id: kit.players.staff }),
    kit.clients.staff.rpc('get_recent_results'),
  ]
  for (const read of reads) expect((await read).error).toBeNull()
})

it('rates players whom another club has made as strong as it could', async () => {
  const { run, insert } = kit.database
  const player = await insert(`insert into players (name) values ('Сильный')`)
  // Three changes of 2147483647 add up to 6442450941, yet the recount has to end at 1000000 both
  // for the player and within the club.
  await run(
    'insert into game_results (tournament_id, player_id, elo_change) select $1, $2, 2147483647 from generate_series(1, 3)',
    [ids.tournament, player],
  )
  await run('select app.recount_everywhere($1, array[$2::uuid])', [ids.club, player])
  // With a plain union the two equal ratings would fold into one row, and the club's rating could
  // be missing unnoticed.
  const { rows } = await run(
    'select elo_rating from players where id = $1 union all select elo_rating from club_ratings where player_id = $1',
    [player],
  )
  expect(rows).toEqual([{ elo_rating: 1_000_000 }, { elo_rating: 1_000_000 }])
})

it('lets a tournament come to its end with the largest stacks', async () => {
  const { player } = kit.clients
  const { data: id } = await player.rpc('save_tournament', {
    p_settings: {
      clan_id: ids.club,
      name: 'Миллиарды',
      start_time: '2030-01-01',
      starting_chips: 2_000_000_000,
    },
  })
  const p_tournament_id = id ?? ''
  const names = ['Один', 'Два', 'Три']
  const { data: entered } = await player.rpc('register_players', {
    p_tournament_id,
    p_people: names.map((name) => ({ name, is_playing: true })),
  })
  const [one, two] = entered as { player_id: string }[]
  // Two of the three go out, so the last one must hold all the chips: 3 times 2000000000 is
  // 6000000000, more than a four-byte integer can hold.
  for (const { player_id: p_player_id } of [one, two].filter((entry) => entry !== undefined))
    await player.rpc('eliminate_player', { p_tournament_id, p_player_id }).throwOnError()
  const { data: stacks } = await player
    .from('tournament_registrations')
    .select('chips')
    .eq('tournament_id', p_tournament_id)
    .gt('chips', 0)
  expect(stacks).toEqual([{ chips: 6_000_000_000 }])
})

it('lets nobody keep the screens of a hall busy with his own entry', async () => {
  const ask = (pending_addon: boolean) =>
    kit.clients.staff
      .from('tournament_registrations')
      .update({ pending_addon })
      .eq('player_id', kit.players.staff)
  // The value flips each time, so that no update repeats what is already there. The hundredth sets
  // false, which makes the true of the refused one after it a change as well.
  for (let time = 0; time < 100; time++) expect((await ask(time % 2 === 0)).error).toBeNull()
  expect((await ask(true)).error?.code).toBe('PT429')
})

it('lets somebody join many hidden clubs', async () => {
  const { accounts, database } = kit
  // Nothing is compared here: the test passes if none of the seven calls of join_club fails.
  for (let nth = 0; nth < 7; nth++) {
    const club = await database.foundClub(`Скрытый ${nth}`)
    await database.run('update clans set is_public = false where id = $1', [club])
    await database.as(accounts.staff, 'select join_club($1)', [club])
  }
})

it('counts a whole hall together, and lets nobody there wait for another', async () => {
  const key = 'text from the hall'
  // Adds 2 to the key and returns the total that the same connection then sees. By default it runs
  // outside any transaction that the caller has open.
  const spend = async ({ run }: Pick<TestBackend['database'], 'run'> = kit.database) => {
    await run(`select app.count_spent($1, '1 hour', 2)`, [key])
    return (await run<{ spent: number }>('select app.spent($1)::integer as spent', [key])).rows[0]?.spent
  }
  expect(await spend()).toBe(2)
  // The second spend runs while the first is still uncommitted. Each sees the 2 from before and
  // its own 2, hence 4 and 4, and after the commit the next one reaches 8. If the second had to
  // wait for a row that the first holds, neither would finish, as the transaction itself awaits
  // it.
  const both = kit.database.transaction(async (run) => [await spend({ run }), await spend()])
  expect(await both).toEqual([4, 4])
  expect(await spend()).toBe(8)
  // However many rows the count is spread over, they must all end at the same time, or parts of it
  // would lapse before the rest.
  const { rows } = await kit.database.run(
    `select distinct ends_at from app.quotas where key like '%the hall'`,
  )
  expect(rows).toHaveLength(1)
})

it('counts whoever is made up of a name alone, by whichever way', async () => {
  const { player } = kit.clients
  const p_clan_id = ids.club ?? ''
  // An update only reaches counters that exist already, so something has to be added and counted
  // before this can set the amount.
  const used = (count: number) =>
    kit.database.run(`update app.quotas set used = $1 where key like 'rows added of%'`, [count])
  // Tries the four ways to add a player, each with a name of its own, so that none finds the
  // person whom another has just made. The whole answer is searched as text, wherever in it the
  // refusal stands.
  const make = async (name: string) => {
    const one = [{ name, rating: 100 }]
    const ways = [
      player.rpc('register_players', { p_tournament_id: ids.tournament ?? '', p_people: one }),
      player.rpc('import_club_players', {
        p_clan_id,
        p_people: one.map((person) => ({ ...person, name: `${name} 2` })),
      }),
      player.rpc('import_ratings', {
        p_clan_id,
        p_rows: one.map((person) => ({ ...person, name: `${name} 3` })),
      }),
      player.rpc('add_club_player', { p_clan_id, p_person: { name: `${name} 4` } }),
    ]
    const answers = []
    for (const way of ways) answers.push(JSON.stringify(await way))
    return answers.map((answer) => answer.includes('За день добавлено слишком много'))
  }
  expect(await make('Первый')).toEqual(Array(4).fill(false))
  await used(100_000)
  expect(await make('Лишний')).toEqual(Array(4).fill(true))
  // Those whom the club knows are entered as before.
  expect(await make('Первый')).toEqual(Array(4).fill(false))
  // Puts the counter back, so that later tests can add rows again.
  await used(0)
})

it('keeps only so much of an account', async () => {
  const { player } = kit.clients
  const page = {
    clan_id: ids.club ?? '',
    content_type: 'text',
    content_key: 'about',
    content_value: 'я'.repeat(50_000),
  }
  const written = async () =>
    Number((await kit.database.run(`select used from app.quotas where key like 'text of%'`)).rows[0]?.used)
  expect((await player.from('club_content').insert(page)).error).toBeNull()
  const before = await written()
  // The page has 50000 letters of two bytes each in UTF-8, so a total above 100000 shows that
  // bytes are counted and not letters.
  expect(before).toBeGreaterThan(100_000)
  // Only what a write changes counts.
  const hide = (is_active: boolean) =>
    player.from('club_content').update({ is_active }).eq('content_key', 'about')
  await hide(false)
  expect(await written()).toBe(before)
  // Leaves too little room for another page of 100000 bytes. Showing the first page again still
  // works, since that writes no text.
  await kit.database.run(`update app.quotas set used = 19990000 where key like 'text of%'`)
  const again = { ...page, content_key: 'more' }
  expect((await player.from('club_content').insert(again)).error?.code).toBe('PT429')
  expect((await hide(true)).error).toBeNull()

  const device = { p256dh: 'a', auth: 'b' }
  // All 30 are accepted in one insert, but only 20 are kept: too many devices are no error.
  const devices = Array.from({ length: 30 }, (_, at) => ({
    ...device,
    endpoint: `https://push.example/${at}`,
  }))
  expect((await player.from('push_subscriptions').insert(devices)).error).toBeNull()
  expect((await player.from('push_subscriptions').select('id')).data).toHaveLength(20)

  const store = (name: string) =>
    player.storage
      .from('gallery')
      .upload(
        `avatars/${name}.png`,
        new Blob([Buffer.from('89504e470d0a1a0a', 'hex')], { type: 'image/png' }),
      )
  expect((await store('1')).error).toBeNull()
  // The first upload has to come before this, as it makes the counter that is set here. The second
  // is just as small, so only the amount already used can stop it.
  await kit.database.run(`update app.quotas set used = 100000000 where key like 'files of%'`)
  expect((await store('2')).error?.message).toBe('За день сохранено слишком много файлов. Продолжите завтра')
})

it('gives a share to each account, and stops nobody who has used little for what others on his line take', async () => {
  const addresses = { hall: '203.0.113.7', home: '2001:db8:1:2:aaaa::7', neighbour: '2001:db8:1:2:bbbb::8' }
  // Spends an amount of a share of 100 as the given account from the given address, and tells
  // whether it was granted. What is granted stays counted for the calls that follow, so their
  // order matters.
  const take = (account: string, at: keyof typeof addresses, amount: number, more = {}, period = '1 day') =>
    kit.database.transaction(
      async (run) => {
        // As in a procedure, which runs as its owner for somebody else.
        await run(`reset role`)
        // The role is set again in the same statement that spends, and the true limits that
        // setting to this transaction.
        const sql = `select set_config('role', 'authenticated', true), app.spend_share('soup', 100, $1, $2, together => 2)`
        return (await run<{ spend_share: boolean }>(sql, [period, amount])).rows[0]?.spend_share
      },
      { role: 'authenticated', claims: { sub: account, ...more }, line: addresses[at] },
    )
  const [one = '', two = '', three = '', visitor = ''] = Array.from(
    { length: 4 },
    (_, at) => `00000000-0000-4000-8000-00000000aaa${at}`,
  )
  // The share belongs to the account and not to the place: 100 spent at home leave nothing for the
  // hall.
  expect([await take(one, 'home', 100), await take(one, 'hall', 1)]).toEqual([true, false])
  // What is refused isn't counted.
  expect([await take(two, 'neighbour', 101), await take(two, 'neighbour', 100)]).toEqual([false, true])
  // Home and neighbour count as one line, which has now used 200, twice a share. Somebody who has
  // used nothing still gets 10 there, but then no more, while the hall has room for him.
  expect([await take(three, 'home', 10), await take(three, 'neighbour', 1)]).toEqual([true, false])
  expect(await take(three, 'hall', 1)).toBe(true)
  // Accounts cost nothing: those that are new, and that no club knows, get no more there.
  const { player } = kit.accounts
  await kit.database.run('delete from clans')
  expect([await take(player, 'home', 1), await take(player, 'hall', 1)]).toEqual([false, true])
  // A club that is founded there today has its evening all the same.
  await kit.database.foundClub('Новый', kit.players.player)
  // The account has 1 counted from the hall, gets 5 here and is refused the next 5. Once it is
  // made older, it gets 1 more on the same full line.
  expect([await take(player, 'home', 5), await take(player, 'home', 5)]).toEqual([true, false])
  await kit.database.run(`update auth.users set created_at = '2020-01-01' where id = $1`, [player])
  expect(await take(player, 'home', 1)).toBe(true)
  const guest = { is_anonymous: true }
  // A guest has used up his share after 1, although the hall is almost unused. The last call
  // passes because another period is counted by itself.
  expect([
    await take(visitor, 'hall', 1, guest),
    await take(visitor, 'hall', 1, guest),
    await take(visitor, 'hall', 1, guest, '10 minutes'),
  ]).toEqual([true, false, true])
})

// An IPv4 address written as IPv6 counts as plain IPv4. Of other IPv6 addresses the first 56 bits
// count, so 2ff becomes 200 and the rest falls away. What is no address stays as it is.
it.each([
  ['::ffff:10.0.0.1', '10.0.0.1'],
  ['2001:db8:1:2ff::3', '2001:db8:1:200::'],
  ['unknown', 'unknown'],
  ['', ''],
])('counts whoever comes from "%s" by the line "%s"', async (address, line) => {
  const { rows } = await kit.database.run('select app.line_of($1) as line', [address])
  expect(rows).toEqual([{ line }])
})

/*
 * Joins two accounts of one person through the database's own functions and checks what is left of
 * both. One account calls begin_joining and gets a code, the other passes that code to
 * join_accounts, and the one that passes it is the account that stays. signUpTwice lays out such a
 * pair, and call runs SQL as an account with a session, which the joining functions look at. The
 * club, the backend and the counter of people are shared, so a check that reads a whole table
 * depends on what the tests above it have written.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

// Anna plays with her e-mail address, and later signs in by Telegram. Her club has both on one card.

const backend = await startTestBackend()
afterAll(() => backend.close())
const { accounts, database } = backend

const club = await database.foundClub('Полночь')

/**
 * Inserts the account with a confirmed address and then its player, and gives back the ids of
 * both. What Telegram has proven goes into raw_app_meta_data, which is an empty object otherwise.
 * The password is a text made of the address; the tests about a new password overwrite it.
 */
async function signUp(name: string, email: string, proven: object = {}) {
  const account = await database.insert(
    `insert into auth.users (email, email_confirmed_at, encrypted_password, raw_app_meta_data)
      values ($1, now(), 'of ' || $1, $2)`,
    [email, JSON.stringify(proven)],
  )
  const player = await database.insert('insert into players (name, user_id) values ($1, $2)', [name, account])
  return { account, player }
}

/**
 * Also read later: a test that needs the address of the pair it has just made builds it from this
 * number, so nothing may count it up in between.
 */
let people = 0

/** Two accounts of a person, the first of whom has played in the club. */
async function signUpTwice() {
  const id = String(++people)
  const username = `anna${id}`
  const first = await signUp('Анна', `${username}@mail.ru`)
  const second = await signUp('Anna', `telegram_${id}@accounts.tavrello.invalid`, {
    telegram_id: id,
    telegram_username: username,
  })
  // A result of 100 + 30 = 130 gives the first player a history. The test about ratings counts on
  // these numbers.
  await database.run(
    `insert into game_results (player_id, clan_id, position, elo_before, elo_after, elo_change)
      values ($1, $2, 1, 100, 130, 30)`,
    [first.player, club],
  )
  // This row links the two: the first player's card bears the username that the second account has
  // proven. An account without such a link gets null from begin_joining, as the stranger does
  // further down.
  await database.run(
    'insert into club_contacts (clan_id, player_id, telegram_username) values ($1, $2, $3)',
    [club, first.player, username],
  )
  return { first, second, address: `telegram_${id}@accounts.tavrello.invalid` }
}

/** Signed in: a session for each call, or the one that is given. */
async function call<T>(account: string, sql: string, values: unknown[] = [], given?: string) {
  // A session made on the spot is as new as the call itself, which begin_joining demands of an
  // account with a mailbox when it names an address. A test passes a session of its own to come
  // with an old one or with one that has been closed.
  const session =
    given ?? (await database.insert('insert into auth.sessions (user_id) values ($1)', [account]))
  const caller = { role: 'authenticated', claims: { sub: account, session_id: session } } as const
  return (await database.transaction((run) => run<T>(sql, values), caller)).rows
}

/**
 * Null means that there is nobody to join, so a test that goes on with the code needs a linked
 * pair.
 */
const begin = async (account: string) =>
  (await call<{ code: string | null }>(account, 'select begin_joining() as code'))[0]?.code

/**
 * Whoever calls this keeps the account, and the one that began is dissolved in it. Which player
 * survives is another matter: the first test expects the first player in both directions.
 */
const join = (account: string, code?: string | null) => call(account, 'select join_accounts($1)', [code])

/**
 * Looks by auth_id, although signUp fills in user_id, so it relies on the schema to set the one
 * from the other. Undefined says that the account has no player any more.
 */
const playerOf = async (account: string) =>
  (await database.run<{ id: string }>('select id from players where auth_id = $1', [account])).rows[0]?.id

it.each(['by e-mail', 'by Telegram'])('makes one player of two, signed in %s in the end', async (way) => {
  const { first, second, address } = await signUpTwice()
  expect(await database.as(second.account, 'select name, club from find_other_selves()')).toEqual([
    { name: 'Анна', club: 'Полночь' },
  ])
  // The other way round the club has typed her address for the player of her second account.
  await database.run(
    `insert into club_contacts (clan_id, player_id, email) select $1, $2, email from auth.users where id = $3`,
    [club, second.player, first.account],
  )
  // By e-mail the Telegram account gives itself up and the e-mail account stays; by Telegram it is
  // the reverse.
  const [from, into] = way === 'by e-mail' ? [second, first] : [first, second]
  // Somebody else, who had the number before, may be in there.
  const elsewhere = await database.insert('insert into auth.sessions (user_id) values ($1)', [into.account])
  // A membership of the second player, who goes in both cases, shows whether his clubs are carried
  // over.
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, second.player])
  const code = await begin(from.account)
  // The first answer was lost on the way.
  for (const _ of ['first try', 'second try']) await join(into.account, code)
  // A code that has done its work is accepted again from the same account, and the repeat changes
  // nothing. If it threw, somebody whose answer got lost would be told of a failure after a
  // success.
  expect(await playerOf(into.account)).toBe(first.player)
  expect(await database.as(into.account, 'select way from get_sign_in_ways()')).toEqual([
    { way: 'email' },
    { way: 'telegram' },
  ])
  // One row for four questions: whom the Telegram address opens now, how many of the two players
  // are left, whether the club came along, and whether the session from before the joining is
  // still there.
  const { rows } = await database.run(
    `select find_account($1) as found, (select count(*)::int from players where id = any ($2)) as players,
      (select count(*)::int from clan_members where player_id = $3) as clubs,
      exists (select from auth.sessions where id = $4) as is_open_elsewhere`,
    [address, [first.player, second.player], first.player, elsewhere],
  )
  expect(rows).toEqual([{ found: into.account, players: 1, clubs: 1, is_open_elsewhere: false }])
})

it('names both before it joins two whose names are those of two people', async () => {
  const { first, second } = await signUpTwice()
  // Asked by the account that would stay. The other one's name comes first, her own second.
  const read = async (code: unknown) =>
    (await call<{ names: string[] }>(first.account, 'select name_joined($1) as names', [code]))[0]?.names
  const code = await begin(second.account)
  // «Anna» and «Анна» pass for one name, so there is nothing to ask. An unknown code answers null
  // as well, so null by itself doesn't prove that a code is good.
  expect(await read(code)).toBeNull()
  await database.run(`update players set name = 'Пётр' where id = $1`, [second.player])
  expect(await read(code)).toEqual(['Пётр', 'Анна'])
  expect(await read(randomUUID())).toBeNull()
})

// Reads the catalogue of the schema instead of trying table after table. A new foreign key to
// auth.users makes this fail until hand_over_account updates that column or the table is put among
// the exceptions, and the failure shows which column it is.
it('hands over whatever refers to an account', async () => {
  // For a column b of a table a, the source of hand_over_account has to contain an update of a
  // with its schema, and later in the same statement "set b": the pattern can't cross a semicolon,
  // and the word boundaries keep a table ab from passing for a. The column must come straight
  // after "set", not second in the list. Of a key with several columns the first is looked at.
  // Backslashes are doubled for the template literal.
  const { rows } = await database.run(`
    select relname as place, attname as name from pg_constraint join pg_class on pg_class.oid = conrelid
      join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where confrelid = 'auth.users'::regclass and contype = 'f' and relnamespace <> 'auth'::regnamespace
      and relname not in ('profiles', 'joining_accounts', 'leaving_ways') and attname <> 'auth_id' and not exists (
        select from pg_proc where proname = 'hand_over_account'
          and prosrc ~ ('update \\w+\\.' || relname || '\\M[^;]*\\mset ' || attname || '\\M'))`)
  expect(rows).toEqual([])
})

it('bars from online tables whoever was barred with the account that is gone', async () => {
  const { first, second } = await signUpTwice()
  // The second player's ban has no end, the first one's is over at once. The lasting one has to
  // win over the lapsed.
  await database.run(
    `insert into poker_bans (player_id, reason, expires_at) values ($1, 'Грубость', null), ($2, 'Спам', now())`,
    [second.player, first.player],
  )
  // With the player deleted, his account is what still leads to the ban.
  await database.run('delete from players where id = $1', [second.player])
  await join(first.account, await begin(second.account))
  // Reads the whole table, so the tests above must leave no bans in it.
  const { rows } = await database.run('select player_id as player, reason from poker_bans')
  expect(rows).toEqual([{ player: first.player, reason: 'Грубость' }])
})

it('offers to join once the club has typed both contacts for its member, and proves nothing by that', async () => {
  const first = await signUp('Вера', 'vera@mail.ru')
  const second = await signUp('Вера', 'phone_79160000001@accounts.tavrello.invalid')
  await database.run('update auth.users set phone = $1, phone_confirmed_at = now() where id = $2', [
    '79160000001',
    second.account,
  ])
  // Being in one club under one name isn't a link yet, so the first look finds nobody.
  for (const { account } of [first, second]) await call(account, 'select join_club($1)', [club])
  const offers = () => database.as(second.account, 'select name from find_other_selves()')
  expect(await offers()).toEqual([])
  // Typed with an 8 and dashes, while the account has 79160000001: both have to come down to the
  // same digits. The player_id adds the contacts to the first Vera instead of entering another.
  const typed = { name: 'Вера', email: 'vera@mail.ru', phone: '8 916 000-00-01', player_id: first.player }
  await database.as(accounts.owner, 'select add_club_player($1, $2)', [club, typed])
  expect(await offers()).toEqual([{ name: 'Вера' }])
  // An offer is no joining. What the club types raises the question, and both keep their players
  // until she answers it.
  expect([await playerOf(first.account), await playerOf(second.account)]).toEqual([
    first.player,
    second.player,
  ])
})

it('finds the member who came by Telegram before his club had a bot of its own, for nobody else', async () => {
  const before = await signUp('Глеб', 'telegram_9001@accounts.tavrello.invalid', { telegram_id: '9001' })
  await database.run('update auth.users set last_sign_in_at = now() where id = $1', [before.account])
  // The address holds the Telegram number, the bot and the club. The club's part keeps 9001 here
  // apart from 9001 in another club.
  const byBot = (number: number, place: string) =>
    signUp('Gleb', `telegram_${number}@bot7.${place}.accounts.tavrello.invalid`)
  const [same, other] = [await byBot(9001, club), await byBot(9002, club)]
  const elsewhere = await byBot(9001, await database.foundClub('Чужой бот'))
  const find = ({ account }: typeof same) =>
    database.as(account, 'select id, obstacle from find_other_selves()')
  // Nothing yet, since the older account doesn't belong to the club. After join_club it does, and
  // then the same number in the same club finds it.
  expect(await find(same)).toEqual([])
  await call(before.account, 'select join_club($1)', [club])
  expect([await find(other), await find(elsewhere)]).toEqual([[], []])
  // The platform's bot isn't there on the club's site.
  const obstacle = expect.stringContaining('добавьте в профиле email')
  expect(await find(same)).toEqual([{ id: before.player, obstacle }])
  // With an address of his own he can sign in without the platform's bot, and the obstacle goes.
  await database.run('update auth.users set email = $1 where id = $2', ['gleb@mail.ru', before.account])
  expect(await find(same)).toEqual([{ id: before.player, obstacle: null }])

  await join(before.account, await begin(same.account))
  const { rows } = await database.run('select id from players where id = any ($1)', [
    [before.player, same.player],
  ])
  expect(rows).toEqual([{ id: before.player }])
  // The bot finds the account, which has another address now, and so doesn't open it.
  expect(await database.as(before.account, 'select way from get_sign_in_ways()')).toEqual([
    { way: 'email' },
    { way: 'telegram' },
  ])
})

it('takes what he has won by his club’s bot to the account that he had before, once that one opens without Telegram', async () => {
  const place = await database.foundClub('Свой бот')
  // The digit before the colon is the 7 of bot7 in the address below.
  await database.run('insert into clan_secrets (clan_id, telegram_bot_token) values ($1, $2)', [
    place,
    '7:key',
  ])
  const address = `telegram_9100@bot7.${place}.accounts.tavrello.invalid`
  const before = await signUp('Глеб', 'telegram_9100@accounts.tavrello.invalid', { telegram_id: '9100' })
  const since = await signUp('Gleb', address)
  // A neighbour from the same bot with another number, who mustn't turn up among those found.
  await signUp('Other', `telegram_9101@bot7.${place}.accounts.tavrello.invalid`)
  const find = () =>
    database.as(before.account, 'select id, club, has_account, obstacle from find_other_selves()')
  // Hides the outer join. No code is needed here: the older account takes the player directly by
  // his id.
  const join = () => database.as(before.account, 'select join_noted_player($1)', [since.player])
  // The newer player does have an account, made by signUp with the bot's address, but he is
  // offered as one without, like somebody whom a club has merely noted.
  const found = { id: since.player, club: 'Свой бот', has_account: false }
  expect(await find()).toEqual([{ ...found, obstacle: expect.stringContaining('Сначала добавьте') }])
  // The function refuses by itself, in the same words as the offer, so it doesn't depend on the
  // caller having looked there first.
  await expect(join()).rejects.toThrow('Сначала добавьте')
  await database.run('update auth.users set email = $1 where id = $2', ['gleb9100@mail.ru', before.account])
  expect(await find()).toEqual([{ ...found, obstacle: null }])
  await join()
  // The bot's address has to open the older account now, so that his next visit by way of the
  // club's bot leads to the joined player.
  const { rows } = await database.run(
    'select find_account($1) as account, array(select id from players where id = any ($2)) as players',
    [address, [before.player, since.player]],
  )
  expect(rows).toEqual([{ account: before.account, players: [before.player] }])
})

it('joins nobody who is another person for the clubs, nor who sits at an online table', async () => {
  const { first, second } = await signUpTwice()
  const stranger = await signUp('Чужая', 'stranger@mail.ru')
  expect(await begin(stranger.account)).toBeNull()
  const code = await begin(second.account)
  // A code is good for the account that belongs to it, not for whoever holds it. The refusal
  // doesn't use it up: the tries below pass the same one.
  await expect(join(stranger.account, code)).rejects.toThrow('не тот аккаунт')
  const table = await database.insert(`insert into poker_tables (name) values ('Стол')`)
  // A seat with chips belongs to a running game. The refusal names the player who sits there, here
  // the one to be given up.
  await database.run(
    'insert into poker_table_players (table_id, player_id, seat_number, stack) values ($1, $2, 1, 500)',
    [table, second.player],
  )
  await expect(join(first.account, code)).rejects.toThrow('Сначала закончите онлайн-игру под именем «Anna»')
  expect(await playerOf(second.account)).toBe(second.player)
  // Nor does anybody play on who is barred by the other name.
  await database.run('update poker_table_players set player_id = $1', [first.player])
  // Joining would bring this ban onto the first player, who has the seat by now, so the refusal
  // names «Анна» this time.
  await database.run(`insert into poker_bans (player_id, reason) values ($1, 'Грубость')`, [second.player])
  await expect(join(first.account, code)).rejects.toThrow('Сначала закончите онлайн-игру под именем «Анна»')
  // Ends every code in the table, whichever test began it. By the next call that moment is past,
  // and the answer speaks of the 15 minutes.
  await database.run(`update app.joining_accounts set ends_at = now()`)
  await expect(join(first.account, code)).rejects.toThrow('15 минут')
})

it('joins nobody whose two players have met in an online tournament, of whom one still plays for its prize', async () => {
  const { first, second } = await signUpTwice()
  const tournament = await database.insert(
    `insert into online_poker_tournaments (name, status) values ('Нокаут', 'running')`,
  )
  // The one is out in second place with a prize of 4000, the other still plays. As one player they
  // would hold two places in a running tournament.
  await database.run(
    `insert into online_poker_tournament_participants (tournament_id, player_id, status, finish_position, prize_amount)
      values ($1, $2, 'playing', null, 0), ($1, $3, 'eliminated', 2, 4000)`,
    [tournament, first.player, second.player],
  )
  const joining = join(first.account, await begin(second.account))
  await expect(joining).rejects.toThrow('Оба играли в онлайн-турнире «Нокаут»')
})

it('keeps what somebody is in clubs: head, family, director, member, and where he has left', async () => {
  const { first, second } = await signUpTwice()
  const [family, directed, typed, left] = await Promise.all(
    ['Семья', 'Зал', 'Список', 'Прошлое'].map((name) => database.foundClub(name)),
  )
  const own = (await call<{ id: string }>(second.account, `select create_club('Свой') as id`))[0]?.id
  const { player } = second
  await database.run('insert into clan_invitations (clan_id, player_id) values ($1, $2)', [family, player])
  // Her acceptance, given as herself, makes her an associate of the family.
  await call(second.account, `update clan_invitations set status = 'accepted'`)
  await database.run(
    `insert into club_staff (clan_id, player_id, role, is_active) values ($1, $2, 'vovivudu', true)`,
    [directed, player],
  )
  await call(second.account, 'select accept_club_role($1)', [directed])
  // Entered by the owner without doing anything herself. That gives her a place in the roster but
  // no role, hence null for this club below.
  await database.as(accounts.owner, 'select add_club_player($1, $2)', [typed, { player_id: player }])
  // A club that she has joined and left must not come back with the joining, so it is missing from
  // the expected object.
  await call(second.account, 'select join_club($1)', [left])
  await call(second.account, 'select leave_club($1)', [left])

  await join(first.account, await begin(second.account))
  // The player id picks the memberships, the account id asks for the role. Both are the first
  // one's, though everything above was done with the second.
  const { rows } = await database.run<{ club: string }>(
    `select clan_id as club, hierarchy_role as family, app.club_role_of($2, clan_id) as role
      from clan_members where player_id = $1`,
    [first.player, first.account],
  )
  // Keyed by club, so the order of the rows doesn't matter, while a club too many or too few still
  // fails.
  expect(Object.fromEntries(rows.map(({ club, ...place }) => [club, place]))).toEqual({
    [String(own)]: { family: 'don', role: 'owner' },
    [String(family)]: { family: 'associate', role: 'member' },
    [String(directed)]: { family: null, role: 'vovivudu' },
    [String(typed)]: { family: 'member', role: null },
  })
})

it('keeps where he has entered, and of two places in the same tournament the one that a ticket has paid for', async () => {
  const { first, second } = await signUpTwice()
  const open = (name: string) =>
    database.insert(
      `insert into tournaments (clan_id, name, start_time, status) values ($1, $2, now(), 'registration')`,
      [club, name],
    )
  const [both, one] = [await open('Оба'), await open('Один')]
  // In the first tournament both have a place and one has to go. In the other there is just the
  // place of the player who is given up.
  const entries = [
    [both, first.player],
    [both, second.player],
    [one, second.player],
  ]
  for (const entry of entries)
    await database.run(
      'insert into tournament_registrations (tournament_id, player_id) values ($1, $2)',
      entry,
    )
  // Who made a tournament is noted by account, so is_own must answer for the first account after
  // the joining.
  await database.run('insert into app.tournament_makers values ($1, $2)', [one, second.account])
  const ticket = await database.insert('insert into tournament_tickets (player_id) values ($1)', [
    second.player,
  ])
  // The ticket is on the row of the player who goes. Simply keeping the survivor's own row would
  // lose it.
  await database.run(
    'update tournament_registrations set ticket_id = $1 where tournament_id = $2 and player_id = $3',
    [ticket, both, second.player],
  )
  await join(first.account, await begin(second.account))
  expect(await database.as(first.account, 'select name from tournaments where is_own(tournaments)')).toEqual([
    { name: 'Один' },
  ])
  // No filter by tournament: these two rows are all that the table may hold by now.
  const { rows } = await database.run(
    `select player_id, name, ticket_id
      from tournament_registrations join tournaments on tournaments.id = tournament_id order by name`,
  )
  expect(rows).toEqual([
    { player_id: first.player, name: 'Оба', ticket_id: ticket },
    { player_id: first.player, name: 'Один', ticket_id: null },
  ])
})

it('adds up what both have played, unless they have met', async () => {
  // Writes 100 as the rating before and the change on top, whatever the player had by then, so the
  // joining has to reckon anew. The days set the order of the games, and a rating row is made
  // where there is none.
  const play = (player: string, game: string, day: number, change: number) =>
    database.run(
      `with rated as (insert into club_ratings (player_id, clan_id) values ($1, $2) on conflict do nothing)
        insert into game_results (player_id, clan_id, game_id, position, elo_before, elo_after, elo_change, created_at)
        values ($1, $2, $3, 1, 100, 100 + $4::int, $4, now() + $5 * interval '1 day')`,
      [player, club, game, change, day],
    )
  const { first, second } = await signUpTwice()
  await play(second.player, randomUUID(), 1, 50)
  await join(first.account, await begin(second.account))
  const { rows } = await database.run(
    `select elo_before as before, elo_after as after, rating.elo_rating as rating, rating.games_played as games
      from game_results join club_ratings as rating using (player_id, clan_id)
      where player_id = $1 order by game_results.created_at`,
    [first.player],
  )
  // Chained by time: 100 + 30 = 130, then 130 + 50 = 180. The second result was written as 100 to
  // 150. The rating repeats because both results are joined to the same rating row.
  expect(rows).toEqual([
    { before: 100, after: 130, rating: 180, games: 2 },
    { before: 130, after: 180, rating: 180, games: 2 },
  ])

  const corrected = await signUpTwice()
  await call(corrected.first.account, 'select join_club($1)', [club])
  // A rating set by hand isn't lost in the sum: 900 of the one and the 30 that the other has won
  // make 930.
  await database.run('select app.set_rating($1, 900)', [corrected.second.player])
  await join(corrected.first.account, await begin(corrected.second.account))
  const rated = await database.run('select elo_rating from players where id = $1', [corrected.first.player])
  expect(rated.rows).toEqual([{ elo_rating: 930 }])

  const alone = await signUpTwice()
  await database.run('select app.set_rating($1, 900)', [alone.first.player])
  // Without a player on the other account there is nothing to add, so 900 stays as it was set.
  await database.run('delete from players where id = $1', [alone.second.player])
  await join(alone.first.account, await begin(alone.second.account))
  expect(
    (await database.run('select elo_rating from players where id = $1', [alone.first.player])).rows,
  ).toEqual([{ elo_rating: 900 }])

  const others = await signUpTwice()
  const game = randomUUID()
  // Both get a result in one game, which one person can't have. The game has no tournament with a
  // name, so the message goes on with a digit.
  for (const { player } of [others.first, others.second]) await play(player, game, 2, 10)
  const code = await begin(others.second.account)
  await expect(join(others.first.account, code)).rejects.toThrow(/результат в турнире \d/)
})

it('waits for who is just entering him somewhere', async () => {
  const { first, second } = await signUpTwice()
  const code = await begin(second.account)
  const evening = await database.insert(`insert into tournaments (name, start_time) values ('Вечер', now())`)
  // Declared outside so that the joining can start within the transaction and be awaited after it.
  // Awaiting it inside would hang: it waits for the transaction, which would then wait for it.
  let joining: Promise<unknown> = Promise.resolve()
  await database.transaction(async (run) => {
    await run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
      evening,
      second.player,
    ])
    joining = join(first.account, code)
    // Gives the joining time to reach what the open transaction holds. The entry isn't committed
    // yet.
    await setTimeout(300)
  })
  await joining
  const { rows } = await database.run(
    'select player_id as player from tournament_registrations where tournament_id = $1',
    [evening],
  )
  // Had the joining gone by what it could see at its start, it would have missed this entry.
  expect(rows).toEqual([{ player: first.player }])
})

it('lets the owner take a way in from whoever has it, with all that he has set going, but never the last one', async () => {
  const { first, second, address } = await signUpTwice()
  const drop = (address: string) => call(first.account, 'select drop_sign_in_way($1)', [address])
  await join(first.account, await begin(second.account))
  // Right after the joining neither way may go, and the answer says from when it may.
  for (const way of [address, `anna${people}@mail.ru`])
    await expect(drop(way)).rejects.toThrow('можно убрать с')
  // Moves the start of the wait back by 15 days, which is enough for the removal below.
  await database.run(`update profiles set email_since = email_since - interval '15 days'`)

  const session = await database.insert('insert into auth.sessions (user_id) values ($1)', [first.account])
  const { account: own } = await signUp('Вор', 'telegram_0@accounts.tavrello.invalid')
  // Writes the code straight into the table, as whoever holds the Telegram way might have begun
  // it.
  const ask = `insert into app.joining_accounts (user_id) values ($1) returning code`
  const code = (await database.run<{ code: string }>(ask, [first.account])).rows[0]?.code
  // A sign-in link without an end. It would open the account again after the way is gone, so it
  // has to go as well.
  await database.run(
    `insert into auth.proofs (token_hash, user_id, purpose, expires_at) values ('x', $1, 'magiclink', 'infinity')`,
    [first.account],
  )
  await drop(address)
  const { rows } = await database.run(
    `select find_account($1) as found, (select count(*)::int from auth.proofs where user_id = $2) as links`,
    [address, first.account],
  )
  expect(rows).toEqual([{ found: null, links: 0 }])
  // With this code the account would have been dissolved in his, so it must be gone too.
  await expect(join(own, code)).rejects.toThrow('Начните ещё раз')
  // The session from before the removal is shut out. The code in the second call is dead by now,
  // and still the answer is about signing in, so the session is looked at before the argument.
  for (const procedure of ['begin_joining()', `join_accounts('${code}')`, `drop_sign_in_way('')`])
    await expect(call(first.account, `select ${procedure}`, [], session)).rejects.toThrow('Войдите')

  const [left] = await call<{ address: string }>(first.account, 'select address from get_sign_in_ways()')
  await expect(drop(String(left?.address))).rejects.toThrow('убрать нельзя')
})

it('joins an account that he names himself, also to a guest’s, and tells nobody whether there is one', async () => {
  const own = await signUp('Вера', `vera${++people}@mail.ru`)
  const other = await signUp('Vera', `phone_7916000100${people}@accounts.tavrello.invalid`)
  // Begins with an address typed by hand, from a session that is the given number of days old.
  const name = async (account: string, address: string, days = 0) => {
    const session = await database.insert(
      'insert into auth.sessions (user_id, created_at) values ($1, now() - make_interval(days => $2))',
      [account, days],
    )
    const begun = await call<{ code: string }>(
      account,
      'select begin_joining($1) as code',
      [address],
      session,
    )
    return begun[0]?.code
  }
  // A code comes back although nobody has this address. Null would tell that there is no such
  // account.
  expect(await name(other.account, 'nobody@mail.ru')).toBeTruthy()
  const address = ` Vera${people}@mail.ru `
  const stranger = await signUp('Чужая', `stranger${people}@mail.ru`)
  // Without an address he can't sign in anew by himself.
  // Whoever names himself would be gone.
  const himself = await name(other.account, `phone_7916000100${people}@accounts.tavrello.invalid`)
  // Naming oneself also yields a code, and it fails at the joining in the same words as a code
  // that is gone.
  await expect(join(other.account, himself)).rejects.toThrow('Начните ещё раз')
  // A session of 90 days will do here, since this account has a made-up address and no mailbox.
  // The spaces and the capital in the typed address don't matter.
  const code = await name(other.account, address, 90)
  await expect(join(stranger.account, code)).rejects.toThrow('не тот аккаунт')
  await join(own.account, code)
  expect(await playerOf(other.account)).toBeUndefined()
  // She has a mailbox, so a session from yesterday is too old. With a new one she gets a code, but
  // two accounts that both have a mailbox aren't joined.
  await expect(name(stranger.account, address, 1)).rejects.toThrow('войдите ещё раз')
  await expect(join(own.account, await name(stranger.account, address))).rejects.toThrow('своя почта')

  const guest = await database.insert('insert into auth.users (email) values (null)')
  const player = await database.insert(`insert into players (name, user_id) values ('Гостья', $1)`, [guest])
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, player])
  await join(own.account, await name(guest, address, 90))
  const { rows } = await database.run(
    `select email, (select count(*)::int from clan_members join players on players.id = player_id where auth_id = users.id) as clubs
      from auth.users where id = $1`,
    [own.account],
  )
  // The address is still that of the account which joined, and the guest's club has come to it.
  expect(rows).toEqual([{ email: address.trim().toLowerCase(), clubs: 1 }])
})

it('gives an administrator’s word for it the player of a lost number to the account that its owner has now', async () => {
  const lost = await signUp('Глеб', 'phone_79160009001@accounts.tavrello.invalid')
  const now = await signUp('Игрок', 'phone_79160009002@accounts.tavrello.invalid')
  await database.run(
    `insert into game_results (player_id, clan_id, position, elo_before, elo_after, elo_change) values ($1, $2, 1, 100, 130, 30)`,
    [lost.player, club],
  )
  // The first argument is the player to be returned, the second the one whose account gets him.
  const giveBack = (account: string) =>
    database.as(account, 'select return_player($1, $2)', [lost.player, now.player])
  await expect(giveBack(accounts.owner)).rejects.toThrow('администраторы')
  const elsewhere = await database.insert('insert into auth.sessions (user_id) values ($1)', [now.account])
  await giveBack(accounts.admin)
  expect(await playerOf(now.account)).toBe(lost.player)
  // Neither the account of the lost number nor a session opened before the return is left, so
  // whoever gets that number next doesn't find the player behind it.
  const { rows } = await database.run(
    'select id from auth.users where id = $1 union all select id from auth.sessions where id = $2',
    [lost.account, elsewhere],
  )
  expect(rows).toEqual([])
  // An administrator's own player can't be given away, not even by himself.
  const administrator = database.as(
    accounts.admin,
    'select return_player(id, $2) from players where auth_id = $1',
    [accounts.admin, lost.player],
  )
  await expect(administrator).rejects.toThrow('никому не передать')
})

it('forgets what was begun before the password changed', async () => {
  const { first, second } = await signUpTwice()
  const code = await begin(second.account)
  // She comes back to it once more before she gets to the other one.
  await database.run('update auth.users set updated_at = now() where id = $1', [second.account])
  // A select without columns still returns a row for each match, so the length counts them.
  const isThere = 'select from app.joining_accounts where code = $1'
  expect((await database.run(isThere, [code])).rows).toHaveLength(1)
  // A new password ends what was begun, where the mere change of updated_at didn't.
  await database.run(`update auth.users set encrypted_password = 'new' where id = $1`, [second.account])
  await expect(join(first.account, code)).rejects.toThrow('Начните ещё раз')
})

it('leaves nothing to who signed up with a stranger’s address, once its holder has given a password', async () => {
  const { first, second, address } = await signUpTwice()
  // As if somebody had signed up with an address that he hasn't proven, and then joined his
  // Telegram to it.
  await database.run('update auth.users set email_confirmed_at = null where id = $1', [first.account])
  await join(first.account, await begin(second.account))
  // The holder confirms the address and sets a password in one update. From then on the account is
  // his, and what came from the one before him must go: the way in by Telegram and the username.
  await database.run(
    `update auth.users set email_confirmed_at = now(), encrypted_password = 'his' where id = $1`,
    [first.account],
  )
  const { rows } = await database.run(
    'select find_account($1) as found, telegram_username from players where auth_id = $2',
    [address, first.account],
  )
  expect(rows).toEqual([{ found: null, telegram_username: null }])
})

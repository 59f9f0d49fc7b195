/*
 * Follows people into a club, out of it and back: added one by one, sent as a roster, entered into
 * a tournament, or coming by themselves. Most checks call database functions through the clients
 * of different accounts, while direct SQL sets up states and reads what was really stored. The
 * first tests share one club and their order matters, since the first expects a single rating to
 * be visible. Later ones found clubs of their own where a clean list is needed. Quotas are shared
 * by the whole backend, so the test that fills them also sets them back along the way.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend } from '../../server/testing.ts'

const { accounts, clients, players, database, close } = await startTestBackend()
afterAll(close)

const club = await database.foundClub()
const add = (person: Json) => clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: person })

it('adds a player with what he brings along, and tells nobody else what the club typed', async () => {
  // The account and the player are made in one statement, with the same number written in two
  // ways. Adding him by the digits alone must find this record and not make another.
  await database.run(
    `with account as (insert into auth.users (phone, phone_confirmed_at) values ('79161234567', now()) returning id)
      insert into players (name, phone, user_id) select 'Акула', '8 (916) 123-45-67', id from account`,
  )
  const person = { name: 'Акула', phone: '79161234567', rating: 1450, games: 25, wins: 5, top3: 10 }
  const { data } = await add(person)
  const { player_id: id } = data as { player_id: string }
  // Without a phone the name alone is enough to recognise somebody who is already in the club.
  expect((await add({ name: 'Акула' })).error?.message).toBe('Игрок уже в клубе')
  // His own record keeps the number as it was written there, while the club sees the number that
  // it typed.
  const stored = await database.run('select phone from players where id = $1', [id])
  expect(stored.rows).toEqual([{ phone: '8 (916) 123-45-67' }])
  const known = await clients.owner.from('player_contacts').select('phone').eq('id', id)
  expect(known.data).toEqual([{ phone: '79161234567' }])

  // Asking for a single row fails if the owner can see more than one rating, so no rating may be
  // made before this test.
  const rating = () =>
    clients.owner.from('club_ratings').select('elo_rating, base_elo, games_played, wins').single()
  expect((await rating()).data).toEqual({ elo_rating: 1450, base_elo: 1450, games_played: 25, wins: 5 })
  // Only the rating is given. The base moves along with it, and the 25 games and 5 wins stay.
  await clients.owner.rpc('set_club_rating', { p_clan_id: club, p_player_id: id, p_rating: 300 })
  expect((await rating()).data).toEqual({ elo_rating: 300, base_elo: 300, games_played: 25, wins: 5 })
})

it('tells staff which club the record of their player names, but no hidden one of others', async () => {
  const { data } = await add({ name: 'Переехавший' })
  const { player_id: id } = data as { player_id: string }
  const other = await database.foundClub('Чужой', players.player)
  const told = async (who: 'owner' | 'staff') =>
    (await clients[who].from('player_contacts').select('clan_id').eq('id', id)).data
  // Moves the player's record to another club directly, leaving his membership in the first one as
  // it is.
  const place = (at: string) => database.run('update players set clan_id = $1 where id = $2', [at, id])
  await place(club)
  // The owner sees the club of the record, while an account without a role in the club gets no row
  // at all.
  expect([await told('owner'), await told('staff')]).toEqual([[{ clan_id: club }], []])
  await place(other)
  // The row stays visible after the move, but the hidden club's id is replaced by null until that
  // club becomes public.
  expect(await told('owner')).toEqual([{ clan_id: null }])
  await database.run('update clans set is_public = true where id = $1', [other])
  expect(await told('owner')).toEqual([{ clan_id: other }])
})

it('lets staff correct a result, and the ratings follow', async () => {
  await add({ name: 'player', rating: 200 })
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечерний', now(), 'finished')`,
    [club],
  )
  const result = await database.insert(
    `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     values ($1, $2, 2, 200, 250, 50)`,
    [tournament, players.player],
  )
  const correct = (points: number) =>
    clients.owner.rpc('correct_game_result', { p_result_id: result, p_position: 1, p_elo_change: points })
  expect((await correct(80)).error).toBeNull()
  // An amount out of range is refused as a whole; the ratings read below must still rest on the 80
  // from before.
  expect((await correct(100_000)).error?.code).toBe('P0001')
  // In the club he stands at 280: the 200 from before the game plus the corrected 80. The 50 first
  // stored is replaced, not added to. His rating outside the club stays at 100 without a win.
  const { rows } = await database.run(
    `select player.elo_rating, player.wins, rating.elo_rating as in_club from players as player
     join club_ratings as rating on player_id = player.id where player.id = $1`,
    [players.player],
  )
  // He has an account, and has never come to this club.
  expect(rows).toEqual([{ elo_rating: 100, wins: 0, in_club: 280 }])
})

it('takes a roster in one request and tells the fate of each line; sent again, nobody is there twice', async () => {
  const club = await database.foundClub('Новый клуб')
  // Two players share a name but differ in phone and id, so they must stay two. A name that looks
  // like a formula is stored as plain text. The last two lines break a rule each, and must not
  // keep the four before them from being stored.
  const roster = [
    {
      name: 'Борис',
      phone: '+7 900 000-00-01',
      player_id: '00000000-0000-4000-8000-000000000b01',
      rating: 1450,
      games: 25,
      wins: 5,
      top3: 10,
    },
    { name: 'Борис', phone: '+7 900 000-00-02', player_id: '00000000-0000-4000-8000-000000000b02' },
    { name: 'Вписанный', rating: 300, games: 3, wins: 1, top3: 1 },
    { name: '=1+1', telegram_username: 'https://t.me/Formula' },
    { name: 'Богач', rating: 1_000_000_000, games: 0, wins: 0, top3: 0 },
    { name: '' },
  ]
  // Gives one word for each line, in the order sent: the reason if there is one, otherwise the
  // outcome.
  const send = async (people: Json, p_import?: string) => {
    const wish = { p_clan_id: club, p_people: people, p_import }
    const { data } = await clients.owner.rpc('import_club_players', wish)
    return (data as { outcome: string; reason: string | null }[]).map(
      ({ outcome, reason }) => reason ?? outcome,
    )
  }
  const refused = ['Рейтинг должен быть от 0 до 99999', 'Введите покерный ник']
  expect(await send(roster)).toEqual([...Array(4).fill('imported'), ...refused])
  expect(await send(roster)).toEqual([...Array(4).fill('Игрок уже в клубе'), ...refused])
  // A page that was loaded anew never heard that its own file is stored.
  const file = randomUUID()
  // With the same import id the second request gets the first answer again. Without it the line
  // would be told that the player is already in the club, as happened to the roster above.
  for (const _ of ['lost', 'heard']) expect(await send([{ name: 'Из файла' }], file)).toEqual(['imported'])
  // Marked as an update, a line for somebody already in the club changes his figures and isn't
  // refused.
  expect(await send([{ ...roster[0], updates: true, rating: 900 }])).toEqual(['imported'])
  // What isn't told stays.
  expect(await send([{ player_id: roster[0]?.player_id, updates: true, wins: 26 }])).toEqual(['imported'])

  // The left join keeps members who have no rating. Among equal names the rated one comes first,
  // since nulls sort last.
  const { rows } = await database.run(
    `select name, rating.elo_rating, rating.games_played from clan_members as member
       join players on players.id = member.player_id
       left join club_ratings as rating on rating.player_id = players.id and rating.clan_id = member.clan_id
     where member.clan_id = $1 order by name, rating`,
    [club],
  )
  // The first Борис was last told to have 25 games, then 26 wins without a number of games. His
  // games rise to 26 with them, and his rating stays at 900.
  expect(rows).toEqual([
    { name: '=1+1', elo_rating: null, games_played: null },
    { name: 'Борис', elo_rating: 900, games_played: 26 },
    { name: 'Борис', elo_rating: null, games_played: null },
    { name: 'Вписанный', elo_rating: 300, games_played: 3 },
    { name: 'Из файла', elo_rating: null, games_played: null },
  ])
  // Names from the wrong column are taken back, and the right ones come.
  const called = async () => {
    const sql = `select name, id from players where phone = '+79000000009'`
    return (await database.run<{ name: string; id: string }>(sql)).rows
  }
  await send([{ name: 'Иванов Иван Иванович', phone: '+7 900 000-00-09' }])
  const [{ id } = { id: '' }] = await called()
  // The player is taken out and sent again with the same phone. His id must stay the same, so the
  // record is renamed and no second one appears.
  await clients.owner.rpc('remove_players', { p_clan_id: club, p_player_ids: [id] })
  await send([{ name: 'Бык', phone: '+7 900 000-00-09' }])
  expect(await called()).toEqual([{ name: 'Бык', id }])

  const { error } = await clients.player.rpc('import_club_players', { p_clan_id: club, p_people: roster })
  expect(error?.code).toBe('42501')
})

it('takes everybody out, and has them back for a week as they were, with what they have won meanwhile', async () => {
  const held = await database.foundClub('Список')
  const [anna, boris] = await Promise.all(
    ['Анна', 'Борис'].map((name) =>
      database.insert('insert into players (name, clan_id) values ($1, $2)', [name, held]),
    ),
  )
  const all = [anna, boris, players.owner] as string[]
  // The owner may be a member from the founding already, hence the clause that passes over a
  // conflict. The early joining date is there to show later that it survives the removal.
  for (const id of all)
    await database.run(
      `insert into clan_members (clan_id, player_id, joined_at) values ($1, $2, '2026-05-01') on conflict do nothing`,
      [held, id],
    )
  const rated = { p_clan_id: held, p_player_id: anna ?? '', p_rating: 900, p_games: 20, p_wins: 4 }
  await clients.owner.rpc('set_club_rating', rated).throwOnError()
  const asked = { p_clan_id: held }
  const { data: gone } = await clients.owner.rpc('remove_players', { ...asked, p_player_ids: all })
  // Three ids are sent and two people leave: the owner isn't taken out of his own club.
  expect(gone).toBe(2)
  // Whoever has no rights here gets null when he asks who was removed, but an error when he tries
  // to bring them back.
  expect((await clients.owner.rpc('get_removed_members', asked)).data).toMatchObject({ players: 2 })
  expect((await clients.staff.rpc('get_removed_members', asked)).data).toBeNull()
  expect((await clients.staff.rpc('return_members', asked)).error?.code).toBe('42501')

  // Анна gets a result while she is out of the club. The recount works it into her rating before
  // she is returned.
  await database.run(
    `insert into game_results (clan_id, player_id, position, elo_change) values ($1, $2, 1, 50)`,
    [held, anna],
  )
  await database.run('select app.recount_everywhere($1, array[$2::uuid])', [held, anna])
  expect((await clients.owner.rpc('return_members', asked)).data).toBe(2)
  // A removal can be undone once; the second attempt finds nobody left to return.
  expect((await clients.owner.rpc('return_members', asked)).error?.code).toBe('PT404')
  const { rows } = await database.run(
    `select name, rating.elo_rating as rating, rating.games_played as games, joined_at::date::text as since
     from clan_members as member join players on players.id = player_id
       left join club_ratings as rating on rating.player_id = players.id and rating.clan_id = member.clan_id
     where member.clan_id = $1 and name <> 'owner' order by name`,
    [held],
  )
  // For Анна the 900 and 20 games from before the removal are kept, and the win adds 50 and one
  // game, which gives 950 and 21. Борис had no rating set and stands at 100 with no games. Both
  // keep their first joining date.
  expect(rows).toEqual([
    { name: 'Анна', rating: 950, games: 21, since: '2026-05-01' },
    { name: 'Борис', rating: 100, games: 0, since: '2026-05-01' },
  ])

  // This time she is entered as a new member and not returned, so the rating that the club once
  // set for her isn't restored. Her result still counts: 100 to start with plus 50 makes 150.
  await clients.owner.rpc('remove_players', { ...asked, p_player_ids: [String(anna)] })
  await clients.owner
    .from('clan_members')
    .insert({ clan_id: held, player_id: String(anna) })
    .throwOnError()
  const ranked = await clients.owner.rpc('get_club_leaderboard', asked)
  // The comparison also covers the length, so members without a game in this club must not be
  // listed.
  expect(ranked.data, 'whoever comes back by himself').toMatchObject([{ name: 'Анна', elo_rating: 150 }])
})

it('stops who goes through all numbers there are, by whichever way', async () => {
  const person = { name: 'Ещё один', phone: '79161234567' }
  // Repeating one person is enough, since each line counts towards the quota, whether or not it
  // names somebody new.
  const find = (count: number) =>
    clients.owner.rpc('find_players', { p_clan_id: club, p_people: Array(count).fill(person) })
  expect((await find(100)).error).toBeNull()
  // With 99000 used, a request of 1000 lines just reaches 100000 and passes. One more line is too
  // many, so the limit itself may still be used up.
  await database.run('update app.quotas set used = 99000')
  expect((await find(1000)).error).toBeNull()
  expect((await find(1)).error?.code).toBe('PT429')
  await database.run('update app.quotas set used = 100')
  // What is refused takes its count back, so it must not tell who is known.
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Вечерний', now())`,
    [club],
  )
  const enter = (line: Json) =>
    clients.owner.rpc('register_players', { p_tournament_id: tournament, p_people: [line] })
  // None of these can be stored: no name at all, a name made of an invisible character, and an
  // e-mail address that is far too long.
  const unseen = [{}, { name: '\u200b' }, { name: person.name, email: `${'İ'.repeat(150)}@mail.ru` }]
  const figures = [{ games: -1 }, { games: 'many' }].map((line) => ({ ...line, name: person.name }))
  // Sends each bad line with the given phone and collects the messages. Entering into a tournament
  // is tried with the first three, adding to the club with the bad figures as well.
  const answers = async (phone: string) => {
    const tried = [...unseen.map((line) => enter({ ...line, phone }))]
    for (const line of [...unseen, ...figures]) tried.push(add({ ...line, phone }))
    return Promise.all(tried.map(async (answer) => (await answer).error?.message))
  }
  const told = await answers('8 (916) 123-45-67')
  // An undefined here would be a line that was accepted, and the comparison below would then prove
  // nothing about refusals.
  expect(told).not.toContain(undefined)
  // The first number belongs to a player, this one to nobody. If the messages differed in any
  // place, a caller could learn from them who is registered.
  expect(await answers('79160000000')).toEqual(told)
  // Sets only the quota for added rows, apart from the one for sought players. When it is used up,
  // a known number and an unknown one must be refused alike.
  const room = (used: number) =>
    database.run(`update app.quotas set used = $1 where key like 'rows added%'`, [used])
  await room(1_000_000)
  for (const phone of ['79160000000', person.phone]) {
    expect((await add({ ...person, phone })).error?.code).toBe('PT429')
    expect((await enter({ ...person, phone })).error?.code).toBe('PT429')
  }
  // Makes room again, since the requests below must get as far as looking for the players.
  await room(100)

  // Nor can the caller make an answer fail after it has told him who is known.
  const used = async () =>
    (await database.run(`select used from app.quotas where key like 'players sought%'`)).rows[0]?.used
  const before = Number(await used())
  const p_clan_id = club
  const lines = [{ phone: '79160000000', rating: 100 }]
  // The outcome is a word, so casting it to a number fails after the function has done its work.
  // The count must survive such a failed request, or the search would be free.
  await clients.owner.rpc('import_ratings', { p_clan_id, p_rows: lines }).select('outcome::int')
  await clients.owner.rpc('import_club_players', { p_clan_id, p_people: lines }).select('outcome::int')
  await clients.owner
    .rpc('register_players', { p_tournament_id: tournament, p_people: [person] })
    .select('player_id::int')
  // Three requests of one line each were sent, and each has counted once although its answer
  // failed.
  expect(await used()).toBe(before + 3)
  await database.run(`update app.quotas set used = 100000 where key like 'players sought%'`)
  expect((await add(person)).error?.code).toBe('PT429')
})

it('shares nobody’s contacts with a club before he has accepted its documents, whichever way he comes', async () => {
  const club = await database.foundClub('Строгий')
  await database.run('update clans set require_legal_consent = true where id = $1', [club])
  const document = await database.insert(
    `insert into clan_legal_documents (clan_id, doc_type, is_active) values ($1, 'offer_agreement', true)`,
    [club],
  )
  // The tournament is published and open for registration, so that nothing but the missing consent
  // stands in the way.
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status, is_published)
      values ($1, 'Закрытый', now(), 'registration', true)`,
    [club],
  )
  // A role and an invitation must be waiting, or the two ways that accept them would have nothing
  // to accept.
  await database.run(`insert into club_staff (clan_id, player_id, role) values ($1, $2, 'vovivudu')`, [
    club,
    players.player,
  ])
  await database.run('insert into clan_invitations (clan_id, player_id) values ($1, $2)', [
    club,
    players.player,
  ])
  const entry = { tournament_id: tournament, player_id: players.player }
  // These are functions and not started requests, because each way is tried twice: refused before
  // the consent and accepted after it.
  const ways = {
    queue: () => clients.player.from('tournament_queue').insert(entry),
    enter: () =>
      clients.player.rpc('register_tournament_safe', {
        p_tournament_id: tournament,
        p_player_id: players.player,
      }),
    join: () => clients.player.rpc('join_club', { p_clan_id: club }),
    accept: () => clients.player.rpc('accept_club_role', { p_clan_id: club }),
    family: () => clients.player.from('clan_invitations').update({ status: 'accepted' }).eq('clan_id', club),
  }
  // The refusal carries the club's id as JSON in its details, so the caller can tell whose
  // documents are to be accepted. The name of the way is compared too, only to show which one
  // failed.
  for (const [way, come] of Object.entries(ways)) {
    const { error } = await come()
    expect([way, error?.code, JSON.parse(error?.details ?? '{}').id]).toEqual([way, 'PT428', club])
  }
  // The select has no columns; the number of matching rows is the answer.
  const shares = async () =>
    (await database.run('select from clan_members where clan_id = $1 and shares_contacts', [club])).affected
  expect(await shares()).toBe(0)
  // Kind, version and id are copied from the document itself, so the consent is for exactly this
  // one.
  await database.run(
    `insert into consent_records (clan_id, user_id, doc_type, doc_version, document_id)
      select clan_id, $2, doc_type, version, id from clan_legal_documents where id = $1`,
    [document, accounts.player],
  )
  for (const come of Object.values(ways)) expect((await come()).error).toBeNull()
  expect(await shares()).toBe(1)
  // He presses while the desk has already entered him.
  await database.run('update clan_members set shares_contacts = false where clan_id = $1', [club])
  // This refusal comes inside a successful answer, and the contacts are shared all the same.
  expect((await ways.enter()).data).toMatchObject({ error: 'Already registered' })
  expect(await shares()).toBe(1)

  // What somebody has accepted is that document, not the one that takes its place, nor one of another kind.
  const documents = () => clients.owner.from('clan_legal_documents')
  const missing = async () =>
    (await clients.player.rpc('missing_consents', { p_clan_id: club })).data?.map(({ version }) => version)
  expect(await missing()).toEqual([])
  // The number goes on from the deleted document, so the new one has version 2 and the old consent
  // doesn't cover it. Changing the kind gives it version 3, which has to be accepted anew as well.
  await documents().delete().eq('id', document)
  await documents().insert({ clan_id: club, doc_type: 'offer_agreement', content_md: 'Всё иначе' })
  expect(await missing()).toEqual([2])
  await documents().update({ doc_type: 'privacy_policy' }).eq('clan_id', club)
  expect(await missing()).toEqual([3])
})

/*
 * Plays tournaments through on a copy of the database and checks chips and places, entries, blind
 * levels, seats, the clock, club ratings and start times. database.as runs a statement under the
 * account of a director or another user, while database.run and database.insert are given no
 * account and set up the states in between. createTournament returns its players in the order of
 * their stacks, and eliminate, setStatus and entries rely on that order. The tests share one
 * database and one club, so what a test leaves behind is still there for the next.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { accounts, openCopy, players, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
let club: string
const { owner: director, player: visitor } = accounts

/**
 * Without an account user_id stays null, which is enough for players who never act themselves.
 */
const createPlayer = (name: string, account: string | null = null) =>
  database.insert('insert into players (name, user_id) values ($1, $2)', [name, account])

/**
 * The index of a player in this list is also that of his stack, and the helpers below take this
 * index instead of an id.
 */
interface Tournament {
  id: string
  players: string[]
}

/** A tournament of the director's club with a player in play for each stack. */
async function createTournament(
  stacks: number[],
  { status = 'running', maxPlayers = 0 } = {},
): Promise<Tournament> {
  // The status is written at once, without start_tournament, so nothing has put the clock on a
  // level yet.
  const id = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status, is_published, max_players)
     values ($1, 'Вечерний', now(), $2, true, $3)`,
    [club, status, maxPlayers],
  )
  const players: string[] = []
  for (const [index, chips] of stacks.entries()) {
    const player = await createPlayer(`Игрок ${index}`)
    await database.insert(
      `insert into tournament_registrations (tournament_id, player_id, chips, status) values ($1, $2, $3, 'playing')`,
      [id, player, chips],
    )
    players.push(player)
  }
  return { id, players }
}

/** A field of all entries, in the order in which the players were created. */
async function entries({ id, players }: Tournament, field: string) {
  // The field becomes part of the statement's text, as a column name cannot be a parameter.
  // Removed entries are simply absent, so the result can be shorter than the list of players.
  const { rows } = await database.run<{ value: unknown }>(
    `select ${field} as value from tournament_registrations
     where tournament_id = $1 order by array_position($2::uuid[], player_id)`,
    [id, players],
  )
  return rows.map((row) => row.value)
}

const eliminate = ({ id, players }: Tournament, index: number, account = director) =>
  database.as(account, 'select redistribute_chips_on_elimination($1, $2)', [players[index], id])

/**
 * Changes the row itself under the director's account, with no function in between.
 */
const setStatus = ({ id, players }: Tournament, index: number, status: string) =>
  database.as(
    director,
    'update tournament_registrations set status = $3 where tournament_id = $1 and player_id = $2',
    [id, players[index], status],
  )

beforeAll(async () => {
  database = await openCopy()
  club = await database.foundClub()
})

afterAll(() => database.close())

describe('eliminations', () => {
  it('keep the chips in play and leave no gap between the places', async () => {
    const tournament = await createTournament([1000, 501, 700, 0])
    // The 501 chips go to the three others, 167 each, also to the one who has none. Four were in
    // play, so this is place 4.
    await eliminate(tournament, 1)
    expect(await entries(tournament, 'chips')).toEqual([1167, 0, 867, 167])
    expect(await entries(tournament, 'final_position')).toEqual([null, 4, null, null])
    // These 1167 chips cannot be halved, and the odd one must not get lost: in the end one player
    // holds 1000 + 501 + 700 = 2201.
    await eliminate(tournament, 0)
    // This leaves a single player, who gets place 1 without any further call.
    await eliminate(tournament, 3)
    expect(await entries(tournament, 'chips')).toEqual([0, 0, 2201, 0])
    expect(await entries(tournament, 'final_position')).toEqual([3, 4, 1, 2])
  })

  it('count once when two directors press', async () => {
    const tournament = await createTournament([100, 100, 100])
    // Neither call may fail, or Promise.all would reject, but only one may take effect: 100 chips
    // make 50 for each of the two others, and the place is 3.
    await Promise.all([eliminate(tournament, 0), eliminate(tournament, 0)])
    expect(await entries(tournament, 'chips')).toEqual([0, 150, 150])
    expect(await entries(tournament, 'final_position')).toEqual([3, null, null])
  })

  it('move the earlier ones down when a player comes back', async () => {
    const tournament = await createTournament([100, 100, 100, 100])
    await eliminate(tournament, 0)
    await eliminate(tournament, 1)
    // Players 0 and 1 went out as 4th and 3rd. With player 0 back, player 1 is the first one out
    // and moves to 4, which frees place 3 for player 2.
    await setStatus(tournament, 0, 'playing')
    await eliminate(tournament, 2)
    expect(await entries(tournament, 'final_position')).toEqual([null, 4, 3, null])
  })

  it('are refused to strangers', async () => {
    const tournament = await createTournament([100, 100])
    await expect(eliminate(tournament, 0, visitor)).rejects.toMatchObject({ code: '42501' })
  })
})

describe('the end of a tournament', () => {
  it('places those left by stack, and nobody who never came', async () => {
    const tournament = await createTournament([30_000, 45_000, 0, 50_000, 20_000])
    // He has no chips to share out, so the other stacks stay as they were given.
    await eliminate(tournament, 2)
    await setStatus(tournament, 3, 'registered')
    await setStatus(tournament, 4, 'registered')
    // The case has no else, so the stack of 20000 gets seat 5 and the rest get null. Of the two
    // who are only registered, that one therefore counts as having come.
    await database.run(
      `update tournament_registrations set pending_addon = true, seat_number = case chips when 20000 then 5 end
       where tournament_id = $1`,
      [tournament.id],
    )
    await database.as(director, 'select complete_tournament($1)', [tournament.id])
    // The largest stack, 50000, has neither a seat nor a confirmation and gets no place. 45000,
    // 30000 and the seated 20000 take places 1 to 3, and the player eliminated earlier follows as
    // 4th without a gap.
    expect(await entries(tournament, 'final_position')).toEqual([2, 1, 4, null, 3])
    // Add-ons still waiting are dropped at the end, also for the player without a place.
    expect(await entries(tournament, 'pending_addon')).toEqual(Array(5).fill(false))
  })

  it('counts everybody where nobody was confirmed', async () => {
    const tournament = await createTournament([100, 300, 200])
    // Nobody is playing or seated now, so leaving out the merely registered would leave no one to
    // place. The stacks alone decide.
    await database.run(`update tournament_registrations set status = 'registered' where tournament_id = $1`, [
      tournament.id,
    ])
    await database.as(director, 'select complete_tournament($1)', [tournament.id])
    expect(await entries(tournament, 'final_position')).toEqual([3, 1, 2])
  })

  it('comes to the tournament that the director was asked about, and from earlier pages to what is there', async () => {
    const tournament = await createTournament([100, 300, 200])
    const { id, players } = tournament
    // A new club rating must change rated_version but not version. Otherwise the end of another
    // tournament, which moves ratings, would make complete_tournament refuse this one.
    const read = () =>
      database.as(director, 'select version, rated_version from read_rated_tournaments(array[$1::uuid])', [
        id,
      ])
    const [seen] = await read()
    await database.run(
      `insert into club_ratings (clan_id, player_id, elo_rating) values ($1, $2, 500)
       on conflict (clan_id, player_id) do update set elo_rating = 500`,
      [club, players[0]],
    )
    const [now] = await read()
    expect(now?.version, 'another tournament has ended').toBe(seen?.version)
    expect(now?.rated_version).not.toBe(seen?.rated_version)
    // From here on the version read at first is out of date.
    await eliminate(tournament, 1)
    const late = { code: 'PT409' }
    const end = (version: unknown) =>
      database.as(director, 'select complete_tournament($1, $2)', [id, version])
    await expect(end(seen?.version)).rejects.toMatchObject(late)
    // The call names the status the director saw, 'registration', while the tournament is running.
    const removal = `select delete_tournament_safe($1, 'registration')`
    await expect(database.as(director, removal, [id])).rejects.toMatchObject(late)
    // Here the status fits, but the call speaks of 2 entries and there are three.
    const ofFewer = `select delete_tournament_safe($1, 'running', false, 2)`
    await expect(database.as(director, ofFewer, [id])).rejects.toMatchObject(late)
    // Null skips the comparison of versions. The 300 chips of player 1 went to the others in
    // halves, so 100 and 200 became 250 and 350, which makes them 2nd and 1st.
    await end(null)
    expect(await entries(tournament, 'final_position')).toEqual([2, 3, 1])
  })

  it('lets the places stand', async () => {
    const tournament = await createTournament([100, 300, 200, 50])
    const { id, players } = tournament
    // Registered without a seat, he gets no place at the end, and this is why he can still be
    // removed below.
    await setStatus(tournament, 3, 'registered')
    await database.as(director, 'select complete_tournament($1)', [id])
    const [entry] = await database.as(
      director,
      'select id from tournament_registrations where player_id = $1',
      [players[0]],
    )
    const reentry = [{ id: entry?.id, seen: {}, changes: { status: 'playing', reentries: 1 } }]
    // Each row holds a statement and the parameters that follow the tournament id, which is $1
    // throughout. The last one bypasses the functions and updates the table itself, and must be
    // refused just the same.
    for (const [change, ...values] of [
      ['select restore_player($1, $2)', players[0]],
      ['select eliminate_player($1, $2)', players[1]],
      ['select change_entries($1, $2)', reentry],
      ['select calculate_final_positions($1)'],
      ['select remove_tournament_registration(null, $1, $2)', players[0]],
      [`update tournament_registrations set status = 'playing' where tournament_id = $1`],
    ] as [string, ...unknown[]][]) {
      // The statement is passed as the message too, so a failure tells which row of the list it
      // was.
      await expect(database.as(director, change, [id, ...values]), change).rejects.toMatchObject({
        code: 'PT409',
      })
    }
    // Removing someone without a place shifts nobody. His row is gone afterwards, hence three
    // values instead of four.
    await database.as(director, 'select remove_tournament_registration(null, $1, $2)', [id, players[3]])
    expect(await entries(tournament, 'final_position')).toEqual([3, 1, 2])
  })
})

it('removes several entries at once, also when another director has just removed one of them', async () => {
  const tournament = await createTournament([100, 200, 300])
  const [first, second, other] = (await entries(tournament, 'id')) as string[]
  // The template string joins the ids with commas, which gives a PostgreSQL array literal such as
  // {a,b}.
  const remove = (account: string, ...ids: (string | undefined)[]) =>
    database.as(account, 'select remove_entries($1, $2)', [tournament.id, `{${ids}}`])
  await expect(remove(visitor, first)).rejects.toMatchObject({ code: '42501' })
  await remove(director, first)
  // On its own, an entry that is already gone is an error. Together with one that is still there,
  // as in the next call, it is passed over.
  await expect(remove(director, first)).rejects.toMatchObject({ code: 'PT410' })
  await remove(director, first, second)
  expect(await entries(tournament, 'id')).toEqual([other])
})

it('removes nobody who has come or bought something since the director saw him', async () => {
  const tournament = await createTournament([100, 200, 300])
  const [comes, absent, buys] = (await entries(tournament, 'id')) as string[]
  // The first entry keeps the status 'playing' that createTournament gave it. The third gets a
  // bought set below, so only the second still matches what the director saw.
  await database.run(`update tournament_registrations set status = 'registered' where id <> $1`, [comes])
  await database.run('update tournament_registrations set additional_sets = 1 where id = $1', [buys])
  const seen = { status: 'registered', reentries: 0, additional_sets: 0 }
  // Sends along, under the id of each entry, the state in which the director saw it.
  const remove = (...ids: (string | undefined)[]) =>
    database.as<{ kept: string[] }>(director, 'select remove_entries($1, $2, 0, $3) as kept', [
      tournament.id,
      `{${ids}}`,
      Object.fromEntries(ids.map((id) => [id, seen])),
    ])
  // Only the absent one is removed. The ids of the other two come back sorted, hence toSorted in
  // the expectation.
  const [answer] = await remove(comes, absent, buys)
  expect(answer).toEqual({ kept: [comes, buys].toSorted() })
  // When the only entry asked for has to be kept, the call fails with the reason instead of
  // returning it as kept.
  await expect(remove(comes)).rejects.toThrow('Игрок уже в игре')
  await expect(remove(buys)).rejects.toThrow('Входы игрока уже изменил другой директор')
  expect(await entries(tournament, 'id')).toEqual([comes, buys])
})

describe('a player', () => {
  it('asks for entries, but does not touch his chips', async () => {
    const { id } = await createTournament([])
    await database.insert('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
      id,
      players.player,
    ])
    // The returning clause matters: an update whose rows are filtered out by row security changes
    // nothing and raises no error, so the number of returned rows shows that the entry was
    // reached.
    const change = (field: string) =>
      database.as(
        visitor,
        `update tournament_registrations set ${field} where tournament_id = $1 returning id`,
        [id],
      )
    expect(await change('pending_reentry = true, pending_reentry_at = now()')).toHaveLength(1)
    await expect(change('chips = 1000000')).rejects.toMatchObject({ code: '42501' })
    await expect(change("status = 'playing'")).rejects.toMatchObject({ code: '42501' })
  })

  it('takes a late entry back until he is seated', async () => {
    const { id } = await createTournament([], { status: 'paused' })
    // This player belongs to the visitor's account and was not made by createTournament, so his id
    // is put into the list by hand.
    const statuses = () => entries({ id, players: [players.player] }, 'status')
    const enter = () =>
      database.insert('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
        id,
        players.player,
      ])
    const leave = () =>
      database.as(visitor, 'select * from remove_tournament_registration(null, $1, $2)', [id, players.player])
    const entry = await enter()
    // return_entries is given the same entry id as remove_entries and brings the entry back, so
    // the player has something to leave in the next step.
    const direct = (deed: string) => database.as(director, `select ${deed}($1, array[$2::uuid])`, [id, entry])
    await direct('remove_entries')
    await direct('return_entries')
    await leave()
    // What the director had undone doesn't bring him back.
    await direct('return_entries')
    expect(await statuses()).toEqual([])

    await enter()
    await database.run(
      `update tournament_registrations set status = 'confirmed', seat_number = 3 where tournament_id = $1`,
      [id],
    )
    await expect(leave()).rejects.toMatchObject({ code: '42501' })
    // A delete past the function raises no error here, but it must not reach the row either, as
    // the status read afterwards shows.
    await database.as(visitor, 'delete from tournament_registrations where tournament_id = $1', [id])
    expect(await statuses()).toEqual(['confirmed'])
  })

  it('gets the last place only once, and the next in the queue gets it when he leaves', async () => {
    const { id } = await createTournament([], { status: 'registration', maxPlayers: 1 })
    const [first, second] = [randomUUID(), randomUUID()]
    // The accounts come first, since the players created next point to them.
    await database.run(
      `insert into auth.users (id, email) select id, id || '@test.local' from unnest($1::uuid[]) as id`,
      [[first, second]],
    )
    const firstPlayer = await createPlayer('Первый', first)
    const secondPlayer = await createPlayer('Второй', second)
    // A refusal comes back as a row with success false and a text, not as an error, so the tests
    // compare the whole answer.
    const register = async (account: string, player: string) =>
      (await database.as(account, 'select * from register_tournament_safe($1, $2)', [id, player]))[0]
    expect(await register(first, secondPlayer)).toEqual({
      success: false,
      error: 'Можно записать только себя',
    })
    expect(await register(first, firstPlayer)).toEqual({ success: true, error: null })
    // The only place is taken by now, but someone who is already in hears that first, not that the
    // tournament is full.
    expect(await register(first, firstPlayer)).toEqual({ success: false, error: 'Already registered' })
    expect(await register(second, secondPlayer)).toEqual({ success: false, error: 'Tournament is full' })

    const queue = 'insert into tournament_queue (tournament_id, player_id) values ($1, $2)'
    await database.as(second, queue, [id, secondPlayer])
    const leave = 'select * from remove_tournament_registration(null, $1, $2)'
    await database.as(first, leave, [id, firstPlayer])
    // His place is kept for the one who waited.
    expect(await register(first, firstPlayer)).toEqual({ success: false, error: 'Tournament is full' })
    expect(await register(second, secondPlayer)).toEqual({ success: true, error: null })
  })
})

it('does not overwrite blind levels that another director has saved', async () => {
  const { id } = await createTournament([])
  const level = (number: number, big: number) => ({
    level: number,
    small_blind: big / 2,
    big_blind: big,
    duration: 600,
  })
  const replace = (levels: unknown[], expected: unknown[] | null) =>
    database.as(director, 'select * from replace_blind_levels($1, $2, $3)', [id, levels, expected])
  // The third argument is what the director had loaded. A new tournament has no levels, hence the
  // empty list, and the returned rows serve as the expectation for the next call.
  const loaded = await replace([level(1, 100), level(2, 200)], [])
  expect(await replace([level(1, 100)], loaded)).toHaveLength(1)
  // loaded still holds two levels, but only one is stored since the last call.
  await expect(replace([level(1, 500)], loaded)).rejects.toMatchObject({ code: 'PT409' })
  // Null turns the comparison off, but two levels with the same number still fail. The replacement
  // is undone as a whole, so the big blind of 100 is still there below.
  await expect(replace([level(1, 500), level(1, 600)], null)).rejects.toMatchObject({ code: '23505' })
  expect(
    await database.as(director, 'select big_blind from blind_levels where tournament_id = $1', [id]),
  ).toEqual([{ big_blind: 100 }])
})

it('keeps the clock on its level when others before it come or go', async () => {
  const { id } = await createTournament([])
  // Levels 3 and 6 are breaks: their big blind is 0, which also sets is_break and the shorter
  // duration.
  const rows = [100, 200, 0, 400, 600, 0, 800].map((big_blind, index) => ({
    level: index + 1,
    small_blind: big_blind / 2,
    big_blind,
    duration: big_blind ? 1200 : 600,
    is_break: !big_blind,
  }))
  const without = (...numbers: number[]) => rows.filter((row) => !numbers.includes(row.level))
  const edited = (number: number, changes: object) =>
    rows.map((row) => (row.level === number ? { ...row, ...changes } : row))
  // Still carries the number 1 of the row it was copied from. That does no harm, as the lists are
  // renumbered before they are sent.
  const extra = { ...rows[0], big_blind: 500 }
  await database.as(director, 'select replace_blind_levels($1, $2)', [id, rows])
  const [waiting] = await database.as(director, 'select current_level from tournaments where id = $1', [id])
  expect(waiting, 'before the start').toEqual({ current_level: null })
  // Each row gives the level the clock is on, the new levels and the level it has to be on
  // afterwards. If level 4 itself is gone, the clock stays on number 4, which is now the former 5.
  // If the last one is gone, number 6 is a break, so the clock goes back to 5. In the other
  // structure the former level 5 stands second.
  for (const [name, before, levels, after] of [
    ['an earlier one is gone', 5, without(2), 4],
    ['an earlier one is gone, a later one too', 5, without(2, 7), 4],
    ['an earlier break is gone', 6, without(3), 5],
    ['one comes right before it', 4, [...rows.slice(0, 3), extra, ...rows.slice(3)], 5],
    ['one comes at the end', 7, [...rows, extra], 7],
    ['it is edited', 6, edited(6, { duration: 900 }), 6],
    ['it is gone itself', 4, without(4), 4],
    ['it was the last', 7, without(7), 5],
    ['another structure is applied', 5, [rows[0], rows[4], rows[6], rows[5]], 2],
  ] as const) {
    // Each case starts from the same seven levels. The clock is set only after that, because
    // replacing levels can move it.
    await database.as(director, 'select replace_blind_levels($1, $2)', [id, rows])
    await database.run('update tournaments set current_level = $2, timer_remaining = 321 where id = $1', [
      id,
      before,
    ])
    // Closes the gaps: without level 2 the remaining six are sent as 1 to 6.
    const sent = levels.map((row, index) => ({ ...row, level: index + 1 }))
    await database.as(director, 'select replace_blind_levels($1, $2)', [id, sent])
    const clock = await database.as(
      director,
      'select current_level, current_big_blind, timer_remaining from tournaments where id = $1',
      [id],
    )
    // On a break this is 0. The 321 seconds left have to survive in each case, even when the clock
    // lands on a different level.
    const current_big_blind = levels[after - 1]?.big_blind
    expect(clock, name).toEqual([{ current_level: after, current_big_blind, timer_remaining: 321 }])
  }
})

it('shows the blinds of the level that is played as soon as a running tournament gets its first structure', async () => {
  const levels = [{ level: 1, small_blind: 50, big_blind: 100, duration: 600 }]
  // The second statement brings no levels of its own. The default structure starts with a big
  // blind of 100 as well, so one expectation serves both.
  for (const [give, ...values] of [
    ['select replace_blind_levels($1, $2)', levels],
    ['select create_default_blind_structure_safe($1)'],
  ] as const) {
    const { id } = await createTournament([], { status: 'registration' })
    // The tournament starts without levels, so there are no blinds to show until the next call.
    await database.as(director, 'select start_tournament($1)', [id])
    await database.as(director, give, [id, ...values])
    const shown = 'select current_level, current_big_blind from tournaments where id = $1'
    expect(await database.as(director, shown, [id]), give).toEqual([
      { current_level: 1, current_big_blind: 100 },
    ])
  }
})

it('takes the tables as the board shows them when players are seated by hand, until somebody sits', async () => {
  const { id, players } = await createTournament([100, 100, 100])
  const seat = async (player: number, number: number, size: number) => {
    // The 0 is the seat the player comes from and means that he had none.
    const args = [id, players[player], number, 0, size]
    await database.as(director, 'select move_player_seat($1, $2, $3, $4, $5)', args)
    return database.as(director, 'select players_per_table from tournaments where id = $1', [id])
  }
  // Nobody sits yet, so the size of 8 is taken over. In the next call somebody does, and its 9
  // changes nothing.
  expect(await seat(0, 9, 8)).toEqual([{ players_per_table: 8 }])
  expect(await seat(1, 1, 9)).toEqual([{ players_per_table: 8 }])
})

it('seats nobody on a taken place', async () => {
  const tournament = await createTournament([100, 100, 100])
  const { id, players } = tournament
  // The first player gets the first seat of the list, and so on. Without a size, players who are
  // not in the list keep their seats.
  const assign = (seats: number[], size: number | null = null) => {
    const list = seats.map((seat_number, index) => ({ player_id: players[index], seat_number }))
    return database.as(director, 'select assign_tournament_seats($1, $2, $3)', [id, list, size])
  }
  const move = (to: number, from: number) =>
    database.as(director, 'select move_player_seat($1, $2, $3, $4)', [id, players[0], to, from])

  await assign([1, 2, 3], 9)
  // Two players swap, so each of the new seats is still taken by the other one: the list has to be
  // judged as a whole, not seat by seat.
  await assign([2, 1])
  expect(await entries(tournament, 'seat_number')).toEqual([2, 1, 3])
  await expect(assign([3])).rejects.toThrow('Уже занято: стол 1, место 3')
  await expect(move(3, 2)).rejects.toThrow('Место уже занято: Игрок 2')
  // The last number is where the director saw him. He sits on 2, not on 7, so somebody else must
  // have moved him.
  await expect(move(5, 7)).rejects.toThrow('Игрока уже пересадили')
  await move(5, 2)
  expect(await entries(tournament, 'seat_number')).toEqual([5, 1, 3])
  // from_seat was right until the move from 2 to 5 just above.
  const seen = [{ player_id: players[0], seat_number: 4, from_seat: 2 }]
  await expect(database.as(director, 'select assign_tournament_seats($1, $2)', [id, seen])).rejects.toThrow(
    'Рассадку уже изменил другой директор',
  )
  // Table 1 is broken while somebody new sits down there.
  const broken = [
    { player_id: players[0], seat_number: 10, from_seat: 5 },
    { player_id: players[1], seat_number: 11, from_seat: 1 },
  ]
  // Table 1 is to be empty afterwards, but player 2 still sits there on seat 3, so neither of the
  // others may move.
  await expect(
    database.as(director, 'select assign_tournament_seats($1, $2, p_emptied => $3)', [id, broken, [1]]),
  ).rejects.toThrow('Рассадку уже изменил другой директор')
  expect(await entries(tournament, 'seat_number')).toEqual([5, 1, 3])
  // The size changes from 9 to 8 here, which starts the seating afresh: the two players who are
  // not in the list lose their seats.
  await assign([1], 8)
  expect(await entries(tournament, 'seat_number')).toEqual([1, null, null])

  // Seats are numbered on from table to table. With 8 at each, 80 is the last seat of table 10 and
  // 81 the first of table 11.
  await move(80, 1)
  await expect(move(81, 80)).rejects.toThrow('Место 81: стола 11 в этом турнире нет')
  // A larger field allows more tables: seat 1200 is the last one of table 150.
  await database.run('update tournaments set max_players = 300 where id = $1', [id])
  await move(150 * 8, 80)
  await expect(assign([300_000])).rejects.toThrow('стола 37500 в этом турнире нет')
  // Whoever sits there already stays when the field has become smaller.
  await database.run('update tournaments set max_players = 20 where id = $1', [id])
  // Only the chips change, and this must go through although the seat is still 1200 and the field
  // now holds just 20.
  await database.run('update tournament_registrations set chips = 7 where player_id = $1', [players[0]])
})

it('stops the clock at a pause and goes on from there', async () => {
  const { id } = await createTournament([], { status: 'registration' })
  await database.as(director, 'select create_default_blind_structure_safe($1)', [id])
  await database.as(director, 'select start_tournament($1)', [id])
  // Moves the start of the level back instead of waiting. The level lasts 1200 seconds, so 500 are
  // left.
  await database.run(`update tournaments set level_started_at = level_started_at - interval '700 seconds'`)
  await database.as(director, 'select pause_tournament($1)', [id])
  // The running time is null as soon as one of its parts is, which is how a stopped clock shows
  // here. Rounding hides the moments that pass between two statements.
  const clock = `select status, current_big_blind, timer_remaining,
    round(timer_duration - extract(epoch from now() - level_started_at)) as running
    from tournaments where id = $1`
  expect(await database.as(director, clock, [id])).toEqual([
    { status: 'paused', current_big_blind: 100, timer_remaining: 500, running: null },
  ])
  // The level must not begin anew: its start has to be set so that the same 500 seconds are left.
  await database.as(director, 'select resume_tournament($1)', [id])
  expect(await database.as(director, clock, [id])).toEqual([
    { status: 'running', current_big_blind: 100, timer_remaining: 500, running: 500 },
  ])
})

it('counts a club as what its family is together', async () => {
  const family = await database.insert('insert into clans (name) values ($1)', ['Семья'])
  // Reading a club does not add anything up, so the sum has to be renewed before each look at it.
  const worth = async () => {
    await database.run('select add_up_clubs()')
    return (await database.as(visitor, 'select total_rating from clans where id = $1', [family]))[0]
      ?.total_rating
  }
  await database.run(
    `insert into clan_members (clan_id, player_id, hierarchy_role)
     values ($1, $2, 'don'), ($1, $3, 'associate'), ($1, $4, 'member')`,
    [family, players.player, players.staff, players.owner],
  )
  // The first two count 100 each and the third adds nothing. Raising the first to 350 makes 450,
  // and without the associate 350 are left.
  expect(await worth()).toBe(200)
  await database.run('update players set elo_rating = 350 where id = $1', [players.player])
  expect(await worth()).toBe(450)
  await database.run('delete from clan_members where player_id = $1', [players.staff])
  expect(await worth()).toBe(350)
  // A sum over no rows is null in SQL, but an empty family has to count 0.
  await database.run('delete from clan_members where clan_id = $1', [family])
  expect(await worth()).toBe(0)
})

it('takes a start time without an offset for Moscow time', async () => {
  // The text names no zone, so the database has to supply it: 19:00 in Moscow, three hours ahead
  // of UTC, is 16:00 UTC.
  const id = await database.insert(
    `insert into tournaments (name, start_time) values ('Вечерний', '2030-01-01T19:00')`,
  )
  const { rows } = await database.run<{ start_time: Date }>(
    'select start_time from tournaments where id = $1',
    [id],
  )
  expect(new Date(rows[0]?.start_time ?? 0).toISOString()).toBe('2030-01-01T16:00:00.000Z')
})

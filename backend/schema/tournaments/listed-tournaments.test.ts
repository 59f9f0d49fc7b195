/*
 * Checks, on one backend shared by the tests, how evenings that are past are told from those still
 * going on or to come. The tests insert rows with times set back, call forget_evenings where they
 * need its marks, then read and act through clients of different roles. Rows stay from test to
 * test, so later tests select by their own name, id or club. The first compares every tournament
 * that a visitor can see and therefore has to run before the others.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { type ClockRow, clockColumnsOf } from '../../../src/tournament/clock/clock.ts'
import { clockAt } from '../../../src/tournament/clock/clock-at.ts'
import { isToCome } from '../../../src/tournament/record/play-order.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend

beforeAll(async () => {
  kit = await startTestBackend()
})
afterAll(() => kit.close())

/**
 * A negative number gives a time to come: ago(-24) is this hour tomorrow.
 */
const ago = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString()

/**
 * The fields start, level, led and entry.changed count hours back from now, so a greater number is
 * earlier. A level of 0 has just begun, while leaving it out stores null, as for a clock that
 * stands still.
 */
interface Case {
  name: string
  isLeftBehind: boolean
  /** When it should have begun; all of them were made a week ago. */
  start: number
  status: string
  /** When the clock's level began, by itself or not, and when somebody last led the tournament. */
  level?: number
  led?: number
  /** Somebody's entry as it changed last. */
  entry?: { status: string; is_own: boolean; changed: number }
  /** How many play on tomorrow. */
  left?: number
  /** Seconds that its clock still has. */
  rest?: number
  /** Levels after the one that is played. */
  toCome?: number
}

/**
 * Many cases differ in little, to show what decides. Under one clock with a level to come, 16
 * hours are still play and 26 are not. With the last lead 16 hours ago, three players left keep a
 * paused evening alive and two do not. A stopped clock with 600 seconds is kept, one with 0 is
 * not. An own entry knocked out two hours ago shows that play goes on; one merely registered an
 * hour ago does not.
 */
const CASES: Case[] = [
  { name: 'забыт на ходу', isLeftBehind: true, start: 60, status: 'running', level: 55, led: 55 },
  { name: 'забыт с открытым ноутбуком', isLeftBehind: true, start: 20, status: 'running', level: 0, led: 14 },
  {
    name: 'играют по одним часам',
    isLeftBehind: false,
    start: 16,
    status: 'running',
    level: 0,
    led: 16,
    toCome: 1,
  },
  {
    name: 'часы забыты вчера',
    isLeftBehind: true,
    start: 26,
    status: 'running',
    level: 0,
    led: 26,
    toCome: 1,
  },
  { name: 'забыт на паузе', isLeftBehind: true, start: 60, status: 'paused', led: 50 },
  { name: 'не начался вчера', isLeftBehind: true, start: 16, status: 'registration' },
  {
    name: 'не начался, а игроки записываются',
    isLeftBehind: true,
    start: 30,
    status: 'scheduled',
    entry: { status: 'registered', is_own: true, changed: 1 },
  },
  { name: 'опаздывает', isLeftBehind: false, start: 5, status: 'registration' },
  { name: 'третий день', isLeftBehind: false, start: 60, status: 'running', level: 1, led: 8 },
  { name: 'ночная пауза', isLeftBehind: false, start: 60, status: 'paused', led: 16, left: 3 },
  { name: 'ночью часы остановлены', isLeftBehind: false, start: 60, status: 'running', led: 16, left: 3 },
  {
    name: 'часы дошли до конца',
    isLeftBehind: true,
    start: 20,
    status: 'running',
    led: 16,
    left: 3,
    rest: 0,
  },
  { name: 'доигран, а потом на паузе', isLeftBehind: true, start: 24, status: 'paused', led: 16, left: 2 },
  {
    name: 'играют без часов',
    isLeftBehind: false,
    start: 60,
    status: 'running',
    entry: { status: 'eliminated', is_own: true, changed: 2 },
  },
  { name: 'сыгран', isLeftBehind: false, start: 60, status: 'finished' },
]

it('leaves out what was left behind, and lets nobody enter it until play goes on', async () => {
  const { clients, database, players } = kit
  const ids: Record<string, string> = {}
  for (const { name, start, status, level, led, entry, left = 0, rest = 600, toCome = 0 } of CASES) {
    const id = await database.insert(
      `insert into tournaments (name, start_time, status, level_started_at, led_at, registration_open, is_published,
         max_players, created_at, timer_remaining, current_level)
       values ($1, $2, $3, $4, $5, true, true, 0, $6, $7, 1)`,
      [
        name,
        ago(start),
        status,
        level === undefined ? null : ago(level),
        led ? ago(led) : null,
        ago(168),
        rest,
      ],
    )
    ids[name] = id
    // A toCome of 0 gives an empty series and no rows; 1 gives level 2, the one after
    // current_level 1.
    await database.run(
      'insert into blind_levels (tournament_id, level, big_blind) select $1, 1 + later, 200 from generate_series(1, $2) as later',
      [id, toCome],
    )
    // Dated to the last lead, or else to the start, so that these entries do not pass for fresh
    // activity. The account players.player is left out because it tries to enter later.
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, updated_at)
       select $1, id, 'playing', $2 from unnest($3::uuid[]) as id`,
      [id, ago(led ?? start), [players.owner, players.admin, players.staff].slice(0, left)],
    )
    // No case has both entry and left: the update below goes by tournament alone and would change
    // the seated players' entries too.
    if (!entry) continue
    await database.run(
      'insert into tournament_registrations (tournament_id, player_id, status) values ($1, $2, $3)',
      [id, players.owner, entry.status],
    )
    // With user triggers off, none of them can replace the backdated updated_at. Foreign keys are
    // still checked.
    await database.run('alter table tournament_registrations disable trigger user')
    await database.run(
      'update tournament_registrations set is_own = $2, updated_at = $3 where tournament_id = $1',
      [id, entry.is_own, ago(entry.changed)],
    )
    await database.run('alter table tournament_registrations enable trigger user')
  }
  await database.run('select forget_evenings()')
  const { data } = await clients.visitor.from('tournaments').select('name, is_forgotten')
  const told = Object.fromEntries((data ?? []).map(({ name, is_forgotten }) => [name, is_forgotten]))
  expect(told).toEqual(Object.fromEntries(CASES.map(({ name, isLeftBehind }) => [name, isLeftBehind])))

  const enter = async (name: string) => {
    const wish = { p_tournament_id: ids[name] ?? '', p_player_id: players.player }
    return (await clients.player.rpc('register_tournament_safe', wish)).data
  }
  expect(await enter('не начался вчера')).toMatchObject({ error: 'Регистрация закрыта' })
  expect(await enter('забыт на паузе')).toMatchObject({ error: 'Регистрация закрыта' })
  expect(await enter('ночная пауза')).toMatchObject({ success: true })
  // Resuming opens registration at once, without another forget_evenings. Further down, moving the
  // start to tomorrow does the same for the evening that never began.
  await clients.admin.rpc('resume_tournament', { tournament_id_param: ids['забыт на паузе'] ?? '' })
  expect(await enter('забыт на паузе')).toMatchObject({ success: true })
  const tomorrow = { start_time: ago(-24) }
  await clients.admin
    .from('tournaments')
    .update(tomorrow)
    .eq('id', ids['не начался вчера'] ?? '')
  expect(await enter('не начался вчера')).toMatchObject({ success: true })
})

it('knows as screens do what is the next to be played', async () => {
  const { clients, database } = kit
  const statuses = ['scheduled', 'registration', 'running', 'finished']
  // Four statuses times three starts make twelve rows. The offsets are minutes of lateness, so -60
  // begins in an hour, while 50 and 70 lie on either side of an hour ago.
  await database.run(
    `insert into tournaments (name, start_time, status, is_published)
     select 'Следующий', now() - late * interval '1 minute', status, true
     from unnest($1::text[]) as status, unnest(array[-60, 50, 70]) as late`,
    [statuses],
  )
  await database.run(
    `update tournaments set registration_open = false where name = 'Следующий' and status = 'registration' and start_time < now()`,
  )
  const { data } = await clients.visitor
    .from('tournaments')
    .select('status, start_time, registration_open, is_to_come')
    .eq('name', 'Следующий')
  const now = Date.now()
  // The count keeps the comparison below from passing when both sides say false for every row, or
  // when nothing was read.
  expect(data?.filter(({ is_to_come }) => is_to_come)).toHaveLength(3)
  for (const tournament of data ?? []) expect(tournament.is_to_come).toBe(isToCome(tournament, now))
})

it('leaves an evening in the past that staff open, correct and look through, until they go on with it', async () => {
  const { clients, database, players } = kit
  const club = await database.foundClub('Забывчивый')
  const id = await database.insert(
    `insert into tournaments (clan_id, name, start_time, created_at, status, is_published, current_level, timer_duration,
       level_started_at, led_at)
     values ($1, 'Понедельник', $2, $2, 'running', true, 1, 1200, $2, $2)`,
    [club, ago(50)],
  )
  const enter = (player: string, status: string, ticket: string | null = null) =>
    database.insert(
      `insert into tournament_registrations (tournament_id, player_id, status, ticket_id, updated_at)
       values ($1, $2, $3, $4, $5)`,
      [id, player, status, ticket, ago(48)],
    )
  const ticket = await database.insert(
    'insert into tournament_tickets (player_id, entry_count) values ($1, 1)',
    [players.player],
  )
  const played = await enter(players.owner, 'playing')
  await enter(players.player, 'registered', ticket)
  const read = async () => (await clients.owner.from('tournaments').select('*').eq('id', id).single()).data
  const isCurrent = async () =>
    (await clients.player.from('tournaments').select('id').eq('id', id).eq('is_current', true)).data?.length

  // A page that was opened first goes on with the clock that it has read.
  const seen = (await read()) as ClockRow
  // Works out where a clock begun 50 hours ago stands now, with no levels given. Storing it under
  // the owner's account must not count as leading the evening, which is still forgotten
  // afterwards.
  const goesOn = clockColumnsOf(clockAt(seen, [], Date.now()))
  await clients.owner.rpc('store_clock', {
    p_tournament_id: id,
    p_seen: { ...seen },
    p_change: { ...goesOn },
  })
  await database.run('select forget_evenings()')
  expect(await read()).toMatchObject({ is_forgotten: true, status: 'paused', level_started_at: null })
  const readTickets = async () =>
    (await clients.player.from('tournament_tickets').select('entry_count, status')).data
  // Neither signing up with the ticket nor the forgetting of the evening has spent it. Only after
  // the evening is resumed is its one entry expected to be gone.
  expect(await readTickets()).toEqual([{ entry_count: 1, status: 'active' }])

  const changes = [{ id: played, seen: { status: 'playing' }, changes: { chips: 5000 } }]
  await clients.owner.rpc('change_entries', { p_tournament_id: id, p_changes: changes })
  await database.run('select forget_evenings()')
  expect(await isCurrent()).toBe(0)

  await clients.owner.rpc('resume_tournament', { tournament_id_param: id })
  // The start is still 50 hours ago, so this pass shows that a resumed evening is not forgotten
  // again straight away.
  await database.run('select forget_evenings()')
  expect(await isCurrent()).toBe(1)
  expect(await readTickets()).toEqual([{ entry_count: 0, status: 'used' }])
})

it('holds nobody in a club for an evening that is past, though nobody has ended it', async () => {
  const { clients, database, players } = kit
  const club = await database.foundClub('Без конца')
  // The state is a status with an optional second word: 'paused forgotten' stores paused with
  // is_forgotten true, 'cancelled' stores false. Each call adds an evening and leaves the earlier
  // ones in place.
  const play = async (state: string) => {
    const evening = await database.insert(
      `insert into tournaments (clan_id, name, start_time, is_published, status, is_forgotten)
       values ($1, 'Вечер', now(), true, split_part($2, ' ', 1), $2 like '% forgotten')`,
      [club, state],
    )
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, is_own) values ($1, $2, 'playing', true)`,
      [evening, players.player],
    )
  }
  const leave = async () => (await clients.player.rpc('leave_club', { p_clan_id: club })).error?.message
  // Errors come back as values here, so without throwOnError a failed join would go unnoticed.
  await clients.player.rpc('join_club', { p_clan_id: club }).throwOnError()
  await play('paused forgotten')
  await play('cancelled')
  expect(await leave()).toBeUndefined()
  await play('running')
  // The player has already left the club by now, yet an entry in its running evening is enough for
  // a refusal.
  expect(await leave()).toContain('Вы уже в игре')
})

it('tells the lists of visitors that a club has opened its doors', async () => {
  const { clients, database } = kit
  const club = await database.foundClub()
  await database.run('update clans set is_public = true where id = $1', [club])
  const asked = { p_subjects: ['tournaments:published'], p_seconds: 60 }
  const { data } = await clients.visitor.rpc('get_live_changes', asked)
  // A null in ids names no single tournament: it was the club that changed, and this test writes
  // no tournament. Other changes may stand beside this one, so the list is not compared as a
  // whole.
  expect(data).toContainEqual({ subject: 'tournaments:published', ids: null })
})

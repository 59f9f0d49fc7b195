/*
 * Checks that a stored tournament clock changes only for a sender who knew its present state, and
 * that the database reckons time as devices do. The tests insert rows directly, call SQL
 * procedures under a chosen account and read the row back. They share one database copy, so each
 * makes tournaments of its own. For clocks left running, the stored row goes through clockAt and
 * secondsLeft, and the result is held against what pause_tournament writes.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { type ClockRow, secondsLeft } from '../../../src/tournament/clock/clock.ts'
import { clockAt } from '../../../src/tournament/clock/clock-at.ts'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
const { owner, player: stranger } = accounts

beforeAll(async () => {
  database = await openCopy()
})
afterAll(() => database.close())

const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString()
/**
 * Taken once, so that the inserted row and the `seen` objects carry the very same text; a second
 * call would give another millisecond.
 */
const STARTED = inMinutes(-5)
const running = { status: 'running', current_level: 3, timer_duration: 1200, level_started_at: STARTED }
const paused = { level_started_at: null, timer_remaining: 700 }

it('overwrites a clock only as long as it is the one that was seen', async () => {
  const club = await database.insert(`insert into clans (name, owner_id) values ('Клуб', $1)`, [owner])
  const id = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status, current_level, timer_duration, level_started_at)
     values ($1, 'Вечерний', now(), 'running', 3, 1200, $2)`,
    [club, STARTED],
  )
  // Each call gets a fresh key unless one is passed, so a plain repeat looks like a new request
  // and not like the same one sent again.
  const store = async (seen: object, change: object, { account = owner, key = randomUUID() } = {}) => {
    const sql = 'select current_level, timer_remaining from store_clock($1, $2, $3, $4)'
    const [row] = await database.as<object>(account, sql, [id, seen, change, key])
    return row
  }
  await expect(store(running, paused, { account: stranger })).rejects.toMatchObject({ code: '42501' })

  const key = randomUUID()
  const stored = { current_level: 3, timer_remaining: 700 }
  // Keeps this key for the last check of the test. The call after it has another key and an
  // outdated `seen`, yet is answered alike, as the row already holds what it asks for.
  expect(await store(running, paused, { key })).toEqual(stored)
  // The answer was lost, and the device tries again.
  expect(await store(running, paused)).toEqual(stored)

  const nextLevel = { ...running, current_level: 4, timer_remaining: 1200 }
  await store({ ...running, ...paused }, nextLevel)
  // At level 4 the old pause is a conflict under a new key. Under the key that was already carried
  // out it is none, but the answer is the clock as it stands now, not the 700 seconds of the first
  // time.
  await expect(store(running, paused)).rejects.toMatchObject({ code: 'PT409' })
  expect(await store(running, paused, { key })).toEqual({ current_level: 4, timer_remaining: 1200 })
})

it('loses no second of a clock that somebody has stopped, though its controlling device has not heard of it', async () => {
  const id = await database.insert(
    `insert into tournaments (name, start_time, status, current_level, timer_duration, level_started_at)
     values ('Вечерний', now(), 'running', 3, 1200, $1)`,
    [STARTED],
  )
  // By its start the level has run 300 of 1200 seconds, so about 900 are left. A saved 870 differs
  // from that, which shows whose figure the row holds.
  const save = () => database.as(accounts.admin, 'select update_timer_only_safe($1, 870)', [id])
  await save()
  expect(await readClock(id)).toMatchObject({ timer_remaining: 870 })
  await database.as(accounts.admin, 'select pause_tournament($1)', [id])
  const { timer_remaining } = await readClock(id)
  await save()
  expect(await readClock(id)).toMatchObject({ timer_remaining })
  // Without this, a pause that itself wrote 870 would look the same as a late save that was let
  // through.
  expect(timer_remaining).not.toBe(870)
})

it('takes a start back that was meant for another tournament, until somebody is out', async () => {
  const id = await database.insert(
    `insert into tournaments (name, start_time, status, registration_open) values ('Завтрашний', $1, 'registration', true)`,
    [inMinutes(1500)],
  )
  const player = await database.insert(`insert into players (name) values ('Завтрашний игрок')`)
  await database.run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    id,
    player,
  ])
  // A procedure's name can't be a bound parameter, so it goes into the text. With nothing seen the
  // arguments are `$1`, with one value `$1, $2`.
  const call = (step: string, ...seen: string[]) =>
    database.as(accounts.admin, `select ${step}(${['$1', '$2'].slice(0, 1 + seen.length)})`, [id, ...seen])
  const takeBack = (startedBy: string) => call('start_tournament_registration', startedBy)
  const earlier = inMinutes(0)
  await call('start_tournament')
  // Neither a page from before the start nor the notice about an earlier one.
  await expect(call('start_tournament_registration')).rejects.toMatchObject({ code: 'PT409' })
  // The time bounds the start that is meant: `earlier` was read before the start and is refused,
  // while a minute from now lies after it and is accepted.
  await expect(takeBack(earlier)).rejects.toMatchObject({ code: 'PT409' })
  await takeBack(inMinutes(1))
  expect(await readClock(id)).toMatchObject({
    status: 'registration',
    registration_open: true,
    started_at: null,
    current_level: null,
    level_started_at: null,
  })
  // The first round ended with registration open, so it is closed here: taking the start back must
  // restore what was there and not simply open it.
  await database.run('update tournaments set registration_open = false where id = $1', [id])
  await call('start_tournament')
  await takeBack(inMinutes(1))
  expect(await readClock(id)).toMatchObject({ status: 'registration', registration_open: false })

  await call('start_tournament')
  await call('pause_tournament')
  await expect(call('start_tournament', 'registration')).rejects.toMatchObject({ code: 'PT409' })
  await database.run(`update tournament_registrations set status = 'eliminated' where tournament_id = $1`, [
    id,
  ])
  await expect(takeBack(inMinutes(1))).rejects.toThrow('Есть выбывшие')
})

it('takes no level that begins in the future, unless its time was added', async () => {
  const insert = `insert into tournaments (name, start_time, status, timer_duration, timer_remaining, level_started_at)
    values ('Вечерний', now(), 'running', 1200, 1200, $1)`
  await expect(database.insert(insert, [inMinutes(1)])).rejects.toThrow('не может начаться в будущем')
  const id = await database.insert(insert, [STARTED])
  const seen = { status: 'running', timer_duration: 1200, level_started_at: STARTED }
  const store = (change: object) =>
    database.as(accounts.admin, 'select store_clock($1, $2, $3)', [id, seen, { ...seen, ...change }])
  const ahead = { level_started_at: inMinutes(180), timer_remaining: 1200 }
  await expect(store(ahead)).rejects.toThrow('не может начаться в будущем')
  // The same refusal on a plain update shows that the rule is not confined to store_clock.
  const patch = 'update tournaments set level_started_at = $2 where id = $1'
  await expect(database.run(patch, [id, inMinutes(180)])).rejects.toThrow('в будущем')

  // Two minutes ahead with 1320 seconds is 1200 + 120, so added time covers the shift. The 180
  // minutes above came with the bare 1200 and were refused.
  await store({ level_started_at: inMinutes(2), timer_remaining: 1320 })
  expect(await readClock(id)).toMatchObject({ timer_remaining: 1320 })
})

/** Twenty minutes, a break of ten, and twenty minutes twice. */
const LEVELS = [1200, 600, 1200, 1200].map((duration, index) => ({
  level: index + 1,
  small_blind: 100,
  big_blind: 200,
  ante: 0,
  duration,
  is_break: index === 1,
}))

/** A tournament whose only laptop died, and whose first level began so many seconds ago. */
async function leaveAlone(secondsAgo: number) {
  // The start is reckoned from the database's own now(), so a difference between its clock and the
  // test's doesn't change the age.
  const id = await database.insert(
    `insert into tournaments (name, start_time, status, current_level, timer_duration, level_started_at, registration_open,
       tournament_format, reentry_end_level)
     values ('Без ноутбука', now(), 'running', 1, 1200, now() - make_interval(secs => $1), true, 'reentry', 1)`,
    [secondsAgo],
  )
  for (const { level, duration, is_break } of LEVELS)
    await database.run(
      `insert into blind_levels (tournament_id, level, small_blind, big_blind, duration, is_break)
       values ($1, $2, 100, 200, $3, $4)`,
      [id, level, duration, is_break],
    )
  return id
}

const readClock = async (id: string) => {
  const { rows } = await database.run('select * from tournaments where id = $1', [id])
  return rows[0] as unknown as ClockRow
}

// The levels end after 1200, 1800, 3000 and 4200 seconds. So 300 lies in the first, 1300 in the
// break with 500 left, 2400 in the third with 600 left, and the last two lie beyond the end.
it.each([300, 1300, 2400, 4300, 20_000])(
  'a clock that nobody has kept for %s seconds stands for the backend as it does for devices',
  async (secondsAgo) => {
    const id = await leaveAlone(secondsAgo)
    // Must be read before the pause overwrites the row. The round trip through JSON turns Date
    // objects into text, the form in which a device gets them.
    const before = JSON.parse(JSON.stringify(await readClock(id)))
    await database.as(accounts.admin, 'select pause_tournament($1)', [id])
    const expected = clockAt(before, LEVELS, Date.now())
    const { current_level, timer_remaining } = await readClock(id)
    expect(current_level).toBe(expected.current_level)
    expect(Math.abs(Number(timer_remaining) - secondsLeft(expected, Date.now()))).toBeLessThanOrEqual(1)
  },
)

it.each([100, 700, 1400])(
  'a break in the middle of a level ends after %s seconds for the backend as for devices',
  async (secondsAgo) => {
    const id = await leaveAlone(secondsAgo)
    // Puts 300 seconds of break on the clock and 900 of level 1 behind it. After 100 seconds the
    // break goes on, after 700 the level has 500 left, and 1400 is 200 seconds into level 2.
    await database.run('update tournaments set timer_duration = 300, level_left = 900 where id = $1', [id])
    const before = JSON.parse(JSON.stringify(await readClock(id)))
    await database.as(accounts.admin, 'select pause_tournament($1)', [id])
    const expected = clockAt(before, LEVELS, Date.now())
    const { current_level, timer_remaining, level_left } = await readClock(id)
    expect({ current_level, level_left }).toEqual({
      current_level: expected.current_level,
      level_left: expected.level_left,
    })
    expect(Math.abs(Number(timer_remaining) - secondsLeft(expected, Date.now()))).toBeLessThanOrEqual(1)
  },
)

it('keeps the clocks of devices that are gone, and takes what was changed before it did', async () => {
  const id = await leaveAlone(2400)
  const { status, current_level, timer_duration, level_started_at } = await readClock(id)
  const seen = { status, current_level, timer_duration, level_started_at }
  await database.run('select keep_clocks()')
  expect(await readClock(id)).toMatchObject({ current_level: 3, registration_open: false })

  // A director's phone was without a connection since the first level.
  const change = { ...seen, level_started_at: null, timer_remaining: 700 }
  // The row has gone from level 1 to 3 since `seen` was read, but through keep_clocks and not
  // through another person, so the pause at level 1 is taken instead of being a conflict.
  await database.as(accounts.admin, 'select store_clock($1, $2, $3)', [id, seen, change])
  expect(await readClock(id)).toMatchObject({
    current_level: 1,
    level_started_at: null,
    timer_remaining: 700,
  })
})

it('keeps the clocks and offers places of the others when somebody has written absurd values', async () => {
  const { insert, run } = database
  const club = await insert(`insert into clans (name, owner_id) values ('Нелепый', $1)`, [owner])
  const absurd = await leaveAlone(2400)
  const honest = await leaveAlone(2400)
  await run('update tournaments set is_published = true where id in ($1, $2)', [absurd, honest])
  await run('update tournaments set clan_id = $2 where id = $1', [absurd, club])
  for (const id of [absurd, honest]) {
    const [plays, waits] = [
      await insert(`insert into players (name) values ('Играет')`),
      await insert(`insert into players (name) values ('Ждёт')`),
    ]
    await run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [id, plays])
    await run('insert into tournament_queue (tournament_id, player_id) values ($1, $2)', [id, waits])
  }
  // These are the ends of a 32-bit integer: one less than this, or one more than the level below,
  // overflows in PostgreSQL and raises an error. Such an error must not end the pass over the
  // other tournaments.
  await database.as(owner, 'update tournaments set max_players = -2147483648 where id = $1', [absurd])
  const seen = await readClock(absurd)
  const store = 'select store_clock($1, $2, $3)'
  await database.as(owner, store, [absurd, seen, { ...seen, current_level: 2147483647 }])

  const { rows: offers } = await run('select tournament_id from tend_queues()')
  await run('select keep_clocks()')
  expect(offers).toEqual([{ tournament_id: honest }])
  expect(await readClock(honest)).toMatchObject({ current_level: 3 })
})

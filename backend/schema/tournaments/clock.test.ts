import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
const { owner, player: stranger } = accounts

beforeAll(async () => {
  database = await openCopy()
})
afterAll(() => database.close())

const STARTED = '2030-01-01T18:00:00.123Z'
const running = { status: 'running', current_level: 3, timer_duration: 1200, level_started_at: STARTED }
const paused = { level_started_at: null, timer_remaining: 700 }

it('overwrites a clock only as long as it is the one that was seen', async () => {
  const club = await database.insert(`insert into clans (name, owner_id) values ('Клуб', $1)`, [owner])
  const id = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status, current_level, timer_duration, level_started_at)
     values ($1, 'Вечерний', now(), 'running', 3, 1200, $2)`,
    [club, STARTED],
  )
  const store = async (seen: object, change: object, { account = owner, key = randomUUID() } = {}) => {
    const sql = 'select current_level, timer_remaining from store_clock($1, $2, $3, $4)'
    const [row] = await database.as<object>(account, sql, [id, seen, change, key])
    return row
  }
  await expect(store(running, paused, { account: stranger })).rejects.toMatchObject({ code: '42501' })

  const key = randomUUID()
  const stored = { current_level: 3, timer_remaining: 700 }
  expect(await store(running, paused, { key })).toEqual(stored)
  // The answer was lost, and the device tries again.
  expect(await store(running, paused)).toEqual(stored)

  const nextLevel = { ...running, current_level: 4, timer_remaining: 1200 }
  await store({ ...running, ...paused }, nextLevel)
  await expect(store(running, paused)).rejects.toMatchObject({ code: 'PT409' })
  expect(await store(running, paused, { key })).toEqual({ current_level: 4, timer_remaining: 1200 })
})

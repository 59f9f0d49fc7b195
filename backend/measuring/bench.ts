/*
 * Times the same work along different ways and prints the medians or totals in milliseconds.
 * Visits and openings are measured first; then one database server and one backend are started,
 * filled with two tournaments, and used in turn for REST, live changes and registering. The online
 * tables come last, once that server has stopped. The measurements run one after another, so none
 * of them slows down the next.
 */
import { spawnSync } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { Agent, request } from 'node:http'
import { createClient } from '@supabase/supabase-js'
import pg from 'pg'
import { WebSocket } from 'ws'
import { startTestBackend, type TestBackend } from '../server/testing.ts'
import { SERVER_VARIABLE, startTestServer } from '../server/testing-database.ts'
import { benchTables } from './online-tables.ts'
import { benchOpenings } from './openings.ts'

/**
 * Prints what the speed of the system rests on: first visits, pages on a slow phone, REST, live changes with many
 * screens, long lists and online tables.
 */

const SCREENS = 100
const SMALL = '00000000-0000-4000-8000-000000003001'
const LARGE = '00000000-0000-4000-8000-000000003002'
/**
 * How many entries each tournament has. Filling and the names of the questions both go by it, so a
 * new size changes both.
 */
const fields = { [SMALL]: 100, [LARGE]: 1000 }

interface Question {
  name: string
  /** The same work, once as the application asks for it and once as one statement. */
  rest: [method: string, path: string, body?: object]
  /**
   * Builds JSON in the database too, so that the difference between the two times is the way there
   * and not the making of the answer.
   */
  sql: string
  values?: unknown[]
}

const readEntries = (tournament: keyof typeof fields): Question => ({
  name: `${fields[tournament]} entries with players`,
  rest: [
    'GET',
    `tournament_registrations?select=id,status,chips,seat_number,player:players(id,name,avatar_url)&tournament_id=eq.${tournament}&order=seat_number`,
  ],
  sql: `select json_agg(row_to_json(entry)) from (
    select r.id, r.status, r.chips, r.seat_number, (
      select row_to_json(player) from (select p.id, p.name, p.avatar_url from players p where p.id = r.player_id) player
    ) as player
    from tournament_registrations r where r.tournament_id = $1 order by r.seat_number) entry`,
  values: [tournament],
})

/**
 * These run in this order, each for many rounds by either way. The new players therefore stay in
 * the table, but they are in no tournament and so don't lengthen the lists read before.
 */
const questions: Question[] = [
  {
    name: 'one tournament',
    rest: ['GET', `tournaments?select=id,name,status,timer_remaining&id=eq.${SMALL}`],
    sql: `select json_agg(row_to_json(found)) from (
      select id, name, status, timer_remaining from tournaments where id = $1) found`,
    values: [SMALL],
  },
  readEntries(SMALL),
  readEntries(LARGE),
  {
    name: 'a new player',
    rest: ['POST', 'players', { name: 'Новый' }],
    sql: `insert into players (name) values ('Новый')`,
  },
  {
    name: 'a changed tournament',
    rest: ['PATCH', `tournaments?id=eq.${SMALL}`, { description: 'Поздняя запись' }],
    sql: `update tournaments set description = 'Поздняя запись' where id = $1`,
    values: [SMALL],
  },
]

async function fill({ database }: TestBackend) {
  await database.run(`insert into players (name, elo_rating)
    select 'Игрок ' || n, n from generate_series(1, ${fields[LARGE]}) n`)
  for (const [id, size] of Object.entries(fields)) {
    await database.run(
      `insert into tournaments (id, name, start_time, is_published, max_players) values ($1, 'Вечерний', now(), true, 0)`,
      [id],
    )
    // Both tournaments draw on the same players without an account; row_number gives them seats
    // from 1 up to the size.
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, seat_number)
       select $1, id, row_number() over () from players where user_id is null limit ${size}`,
      [id],
    )
  }
  // After so many inserts the planner needs fresh statistics, or the times would be those of plans
  // made for nearly empty tables.
  await database.script('vacuum (analyze)')
}

/**
 * Sorts the given array itself. Of an even number it takes the upper middle: for 300 times that is
 * index 150, the 151st. Without any times it is 0.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0

/**
 * Each round waits for the one before, so this is the time of a single piece of work and not of a
 * crowd. A few slow first rounds hardly move a median.
 */
async function time(work: () => Promise<unknown>, rounds = 300): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return median(times)
}

const print = (name: string, ...figures: number[]) =>
  console.log(name.padEnd(28) + figures.map((figure) => figure.toFixed(2).padStart(10)).join(''))

/** Sends one request after the other over a connection that stays, as a browser does. */
function createSender({ url, settings }: TestBackend, token: string) {
  // Without keepAlive each request would open a connection of its own, and that would be counted
  // as well.
  const agent = new Agent({ keepAlive: true })
  const headers = {
    apikey: settings.backendAnonKey,
    authorization: `Bearer ${token}`,
    'content-type': 'application/json',
  }
  return ([method, path, body]: Question['rest']) =>
    new Promise<void>((done, failed) => {
      const sent = request(`${url}/rest/v1/${path}`, { method, agent, headers }, (response) => {
        if (Number(response.statusCode) >= 300) failed(new Error(`${path}: ${response.statusCode}`))
        // The body has to be drained even though nobody reads it: otherwise "end" never comes and
        // the connection isn't free for the next request. After a failure the call of done changes
        // nothing, as the promise is settled already.
        response.resume().on('end', done)
      })
      sent.on('error', failed).end(body && JSON.stringify(body))
    })
}

async function benchRest(kit: TestBackend) {
  const claims = { sub: kit.accounts.admin }
  const send = createSender(kit, await kit.tokens.sign(claims, 3600))
  const direct = new pg.Client({ connectionString: kit.database.address })
  await direct.connect()
  // The direct connection takes on the role and claims that the token gives a REST request, so row
  // policies weigh on both sides alike. The false in set_config keeps the claims for the whole
  // session instead of one transaction.
  await direct.query(`set role authenticated`)
  await direct.query(`select set_config('request.jwt.claims', $1, false)`, [JSON.stringify(claims)])
  console.log('\nMedian in ms             one statement   by REST     added')
  for (const { name, rest, sql, values } of questions) {
    // A named query is prepared once per connection and then reused, so each name must belong to
    // one text only.
    const alone = await time(() => direct.query({ name, text: sql, values }))
    const whole = await time(() => send(rest))
    // If a statement takes 0.80 alone and 2.30 by REST, 1.50 is printed as added.
    print(name, alone, whole, whole - alone)
  }
  await direct.end()
}

async function benchScreens(kit: TestBackend) {
  console.log('\nA change, median in ms          heard  read again')
  const { url, settings, database } = kit
  for (const count of [1, SCREENS]) {
    let missing = 0
    let everybodyHeard = () => {}
    const screens = await Promise.all(
      Array.from({ length: count }, async () => ({
        client: createClient(url, settings.backendAnonKey, { realtime: { transport: WebSocket as never } }),
        // Each is somebody else's.
        send: createSender(kit, await kit.tokens.sign({ sub: randomUUID() }, 3600)),
      })),
    )
    const filter = {
      event: 'UPDATE',
      schema: 'public',
      table: 'tournaments',
      filter: `id=eq.${LARGE}`,
    } as const
    // Resolves with the first system message of the channel and not with the call of subscribe,
    // which returns before the server listens. A change made too early would reach nobody, and its
    // round would never end.
    const join = ({ client }: (typeof screens)[number]) =>
      new Promise<void>((joined) => {
        const channel = client.channel('bench').on('postgres_changes', filter, () => {
          if (--missing === 0) everybodyHeard()
        })
        channel.on('system', {}, () => joined()).subscribe()
      })
    await Promise.all(screens.map(join))
    const change = () =>
      new Promise<void>((done) => {
        // The count and the callback are set before the update is sent, as the news may be there
        // before the query returns. With 100 screens the round ends when the hundredth has heard.
        missing = count
        everybodyHeard = done
        // Adding to null would leave null, so the first change starts from 0 and each round writes
        // a new value.
        const sql = 'update tournaments set current_level = coalesce(current_level, 0) + 1 where id = $1'
        void database.run(sql, [LARGE])
      })
    // All screens ask at the same moment, each over its own connection, so a round lasts as long
    // as the slowest of them.
    const readAll = () => Promise.all(screens.map(({ send }) => send(readEntries(LARGE).rest)))
    print(`${count} screens, 1000 entries`, await time(change, 30), await time(readAll, 10))
    // The single screen must be gone before the hundred are measured.
    await Promise.all(screens.map(({ client }) => client.removeAllChannels()))
  }
}

async function benchRegistering({ database, clients, players }: TestBackend) {
  console.log('\nEntered in lists of 200, ms        all  for each')
  const club = await database.insert(`insert into clans (name, don_player_id) values ('Клуб', $1)`, [
    players.owner,
  ])
  // Each size gets a tournament of its own, so the larger one doesn't begin with the people of the
  // smaller.
  for (const size of [80, 1000]) {
    const tournament = await database.insert(
      `insert into tournaments (clan_id, name, start_time, max_players) values ($1, 'Вечерний', now(), 0)`,
      [club],
    )
    const people = Array.from({ length: size }, (_, at) => ({ name: `Участник ${size}-${at}` }))
    const start = performance.now()
    // 80 people go in one call, 1000 in five that follow each other; slice cuts the last list
    // short by itself.
    for (let at = 0; at < size; at += 200) {
      const list = { p_tournament_id: tournament, p_people: people.slice(at, at + 200) }
      const { error } = await clients.owner.rpc('register_players', list)
      // The client returns an error instead of throwing it. Unchecked, a refused list would count
      // as a very quick one.
      if (error) throw error
    }
    const taken = performance.now() - start
    print(`${size} people`, taken, taken / size)
  }
}

/** In a browser, which alone knows what it loads. */
function benchVisits() {
  const road = ['node_modules/@playwright/test/cli.js', 'test', 'e2e/platform/first-visits.spec.ts']
  // Waits until the browser has finished, so it doesn't compete with the next measurement, and
  // lets its output through to the console.
  spawnSync(process.execPath, road, { stdio: 'inherit' })
}

benchVisits()
await benchOpenings()
const server = await startTestServer({ isLasting: true })
// Has to be set before the backend is started on the next line.
process.env[SERVER_VARIABLE] = server.address
const backend = await startTestBackend()
await fill(backend)
await benchRest(backend)
await benchScreens(backend)
await benchRegistering(backend)
await backend.close()
await server.stop()
await benchTables()
// Ends the process even if kept connections or sockets would still hold it open.
process.exit()

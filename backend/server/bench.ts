/*
 * Starts a test backend, fills it with players and one tournament, and prints three measurements
 * one after another: queries asked directly and by REST, the delay until subscribers hear of an
 * update, and the script size of the first page. The filling comes first because the queries and
 * the live changes work on the same tournament. Both timed parts share one helper that repeats a
 * piece of work and takes the median.
 */
import { Agent, get } from 'node:http'
import { chromium } from '@playwright/test'
import { createClient } from '@supabase/supabase-js'
import { WebSocket } from 'ws'
import { findBrowser } from '../../e2e/browser.ts'
import { startTestBackend, type TestBackend } from './testing.ts'

/** Prints what the speed of the system rests on: REST, live changes, and the size of a first visit. */

const PLAYERS = 500
const ENTRIES = 100
const TOURNAMENT = '00000000-0000-4000-8000-000000003001'

/**
 * Each `path` and its `sql` must ask for the same rows, or the difference between their times
 * means nothing. A changed column, filter or order belongs in both.
 */
const questions = [
  {
    name: 'one tournament',
    path: `tournaments?select=id,name,status,timer_remaining&id=eq.${TOURNAMENT}`,
    sql: 'select id, name, status, timer_remaining from tournaments where id = $1',
    values: [TOURNAMENT],
  },
  {
    name: `${ENTRIES} entries with players`,
    path: `tournament_registrations?select=id,status,chips,seat_number,player:players(id,name,avatar_url)&tournament_id=eq.${TOURNAMENT}&order=seat_number`,
    sql: `select r.id, r.status, r.chips, r.seat_number, p.id as player_id, p.name, p.avatar_url
      from tournament_registrations r join players p on p.id = r.player_id
      where r.tournament_id = $1 order by r.seat_number`,
    values: [TOURNAMENT],
  },
  {
    name: `${PLAYERS} players by rating`,
    path: 'players?select=id,name,elo_rating,games_played,wins&order=elo_rating.desc',
    sql: 'select id, name, elo_rating, games_played, wins from players order by elo_rating desc',
    values: [],
  },
]

/**
 * The order matters: entries refer to the tournament and are drawn from the players. Of 500
 * players 496 are inserted here, so the total is right only if the backend already holds four.
 */
async function fill({ database }: TestBackend) {
  await database.run(`insert into players (name, elo_rating)
    select 'Игрок ' || n, n from generate_series(1, ${PLAYERS - 4}) n`)
  await database.run(
    `insert into tournaments (id, name, start_time, is_published, max_players) values ($1, 'Вечерний', now(), true, 0)`,
    [TOURNAMENT],
  )
  // The inserted players have no `user_id`, so they can fill all 100 entries; the row number gives
  // them seats 1 to 100.
  await database.run(
    `insert into tournament_registrations (tournament_id, player_id, seat_number)
     select $1, id, row_number() over () from players where user_id is null limit ${ENTRIES}`,
    [TOURNAMENT],
  )
  // Refreshes the planner's statistics after the bulk insert, so that the plans being timed fit
  // the tables' new sizes.
  await database.script('analyze')
}

/**
 * Sorts the given array in place. For an even count it takes the upper of the two middle values:
 * with 300 times index 150, the 151st smallest. An empty list gives 0.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0

/**
 * Rounds run strictly one after another, so this measures the delay of a single request and not
 * throughput under load. A round that fails ends the whole measurement.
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

/**
 * Keeps connections open between rounds, so that later requests don't pay for a new TCP
 * connection.
 */
const agent = new Agent({ keepAlive: true })
const load = (url: string, headers: Record<string, string>) =>
  new Promise<void>((done, failed) => {
    get(url, { agent, headers }, (response) => {
      if (response.statusCode !== 200) failed(new Error(`${url}: ${response.statusCode}`))
      // The body must be drained even though nobody reads it: otherwise `end` never comes and the
      // connection isn't free for the next round.
      response.resume().on('end', done)
    }).on('error', failed)
  })

async function benchRest({ url, database, tokens, accounts }: TestBackend) {
  const caller = { role: 'authenticated', claims: { sub: accounts.player } } as const
  const headers = { authorization: `Bearer ${await tokens.sign(caller.claims, 3600)}` }
  console.log('\nREST, median in ms            database   by REST     added')
  for (const { name, path, sql, values } of questions) {
    // Runs under the same claims as the REST request, so that the cost of role and row rules is in
    // this figure too and isn't counted as added by REST.
    const direct = await time(() => database.transaction((run) => run(sql, values), caller))
    const rest = await time(() => load(`${url}/rest/v1/${path}`, headers))
    const figures = [direct, rest, rest - direct].map((figure) => figure.toFixed(2).padStart(10))
    console.log(name.padEnd(28) + figures.join(''))
  }
}

async function benchChanges({ url, settings, database }: TestBackend) {
  console.log('\nA change reaches all, median in ms')
  for (const count of [1, 100]) {
    // Shared by all clients of this pass: `change` sets it, and each notification takes one off.
    // With 100 subscribers the hundredth brings it to 0 and ends the round.
    let missing = 0
    let everybodyHeard = () => {}
    const clients = Array.from({ length: count }, () =>
      createClient(url, settings.backendAnonKey, { realtime: { transport: WebSocket as never } }),
    )
    const filter = {
      event: 'UPDATE',
      schema: 'public',
      table: 'tournaments',
      filter: `id=eq.${TOURNAMENT}`,
    } as const
    const join = (client: (typeof clients)[number]) =>
      new Promise<void>((joined) => {
        const channel = client.channel('bench').on('postgres_changes', filter, () => {
          if (--missing === 0) everybodyHeard()
        })
        channel.subscribe((state) => state === 'SUBSCRIBED' && joined())
      })
    // Everyone must have joined before the first update, since a round ends only when the full
    // count has heard it.
    await Promise.all(clients.map(join))
    const change = () =>
      new Promise<void>((done) => {
        // The counter and the callback are set before the update is sent, so even the quickest
        // notification finds them ready.
        missing = count
        everybodyHeard = done
        database.run('update tournaments set current_level = coalesce(current_level, 0) + 1 where id = $1', [
          TOURNAMENT,
        ])
      })
    console.log(
      `${String(count).padStart(3)} subscribers`.padEnd(28) +
        (await time(change, 30)).toFixed(1).padStart(10),
    )
    // Leaves the channels, so that the server doesn't also notify this pass's clients during the
    // next one.
    await Promise.all(clients.map((client) => client.removeAllChannels()))
  }
}

/** Opens the first page as a new visitor does and adds up the scripts that travel. */
async function benchVisit({ url }: TestBackend) {
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  const sizes: Promise<number>[] = []
  // Listens before the page is opened, or the first scripts could be missed.
  page.on('requestfinished', (request) => {
    if (request.resourceType() === 'script') sizes.push(request.sizes().then((size) => size.responseBodySize))
  })
  await page.goto(url, { waitUntil: 'networkidle' })
  const total = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
  console.log(
    `\nScripts of a first visit    ${(total / 1024).toFixed(0).padStart(10)} KB compressed, ${sizes.length} files`,
  )
  await browser.close()
}

const backend = await startTestBackend()
await fill(backend)
await benchRest(backend)
await benchChanges(backend)
await benchVisit(backend)
await backend.close()
// Ends the process even if kept-alive connections or realtime clients would still hold it open.
process.exit()

/*
 * Seeds one database, opens two copies, fills the second with a city, and starts a backend on
 * each. The questions are collected once, from the demo's screens, and then go to both sites, so
 * that the same request is timed against little and much data. What has grown too slow is listed
 * and decides the exit code. The steps run from top to bottom: filling has to come before the
 * backends open.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { addCity } from '../demo/city.ts'
import { seedDemo } from '../demo/seed.ts'
import { startBackend } from '../server/backend.ts'
import { openServer } from '../server/database/server-database.ts'
import { readSettings } from '../server/settings.ts'
import { openCopy, SERVER_VARIABLE, startTestServer, type TestDatabase } from '../server/testing-database.ts'
import { createTokens } from '../server/tokens.ts'
import { collectQuestions, type Question, type SignIn } from './city/questions.ts'
import { openSession } from './visits.ts'

/**
 * What a city with three years behind it costs. Everything that the main screens ask of the demo is asked of it and of such a
 * city, in turns, so that a busy machine doesn't change how the two compare.
 */

const ROUNDS = 5
/** No question may take more than so many times as long. */
const MOST_TIMES = 10
/** Nobody notices less, however often the demo has answered meanwhile. */
const NOTICED_MS = 100
const LISTED = 40

/**
 * Both backends start from these settings, and port 0 lets the system give each a free port of its
 * own.
 */
const settings = {
  ...readSettings(''),
  databaseUrl: '',
  port: 0,
  dataDir: await mkdtemp(join(tmpdir(), 'tavrello-city-')),
}
const tokens = createTokens('a secret for as long as this takes', settings.backendAnonKey)
const server = await startTestServer({ isLasting: true })
process.env[SERVER_VARIABLE] = server.address

const original = await openServer(server.address)
await seedDemo(original, settings)
await original.close()
/**
 * Freshly filled tables have no up-to-date statistics; without this the planner would guess, and
 * the times would tell of bad plans.
 */
const open = async (database: TestDatabase) => {
  await database.script('vacuum (analyze)')
  const backend = await startBackend({ settings, database, tokens })
  return { ...backend, database, sessions: new Map<string, string>() }
}
const [demo, city] = [await openCopy(), await openCopy()]
console.log('Filling a city…')
await city.install((run) => addCity(run))
const sites = [await open(demo), await open(city)] as const

const headers = { apikey: settings.backendAnonKey, 'content-type': 'application/json' }
const signIn: SignIn = async (url, email) =>
  email && openSession(url, settings.backendAnonKey, email, settings.demoPassword)

async function ask(
  { url, sessions }: (typeof sites)[number],
  { email, method, path, body, headers: own }: Question,
) {
  // Signing in stays outside the measured time. A visitor's empty email is stored as an empty
  // token, which adds no authorization header.
  if (!sessions.has(email)) sessions.set(email, email && JSON.parse(await signIn(url, email)).access_token)
  const token = sessions.get(email)
  const begun = performance.now()
  const answer = await fetch(`${url}/rest/v1/${path}`, {
    method,
    body,
    headers: { ...headers, ...own, ...(token && { authorization: `Bearer ${token}` }) },
  })
  // `fetch` resolves at the headers, so the body is read to its end before the clock stops.
  await answer.arrayBuffer()
  return performance.now() - begun
}

/**
 * The column names are those that stand in the addresses of the screens, such as `:club`.
 */
const { rows } = await demo.run<Record<string, string>>(`
  select clans.id as club, clans.don_player_id as player, tournaments.id as running
  from clans join tournaments on clan_id = clans.id and status = 'running' where subdomain = 'polnoch' limit 1`)
console.log('Looking at all screens…')
const questions = await collectQuestions(sites[0].url, rows[0] ?? {}, signIn)

const measured = []
for (const question of questions) {
  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < ROUNDS; round++)
    for (const [at, site] of sites.entries()) times[at]?.push(await ask(site, question))
  // The fastest round is the one least disturbed: 12, 9, 30, 10 and 11 ms count as 9.
  const [before, after] = times.map((list) => Math.min(...list)) as [number, number]
  measured.push({ question, before, after, times: after / before })
}
measured.sort((one, other) => other.times - one.times)
/**
 * Both must hold: from 3 to 60 ms is 20 times as long but passes, from 15 to 180 ms is 12 times
 * and fails.
 */
const tooSlow = measured.filter(({ times, after }) => times > MOST_TIMES && after > NOTICED_MS)
console.log(`\n${questions.length} questions; in ms: the demo, the city, times as long`)
for (const { question, before, after, times } of measured.slice(0, LISTED)) {
  const figures = [before, after, times].map((figure) => figure.toFixed(1).padStart(8)).join('')
  const asked = decodeURIComponent(`${question.path} ${question.body ?? ''}`).slice(0, 110)
  console.log(figures, asked.padEnd(111), question.email.split('@')[0], question.screen.slice(0, 60))
}
console.log(`\nToo slow: ${tooSlow.length}`)
for (const site of sites) await site.close()
await Promise.all([demo.close(), city.close()])
await server.stop()
await rm(settings.dataDir, { recursive: true, force: true })
process.exit(tooSlow.length ? 1 : 0)

import { rm } from 'node:fs/promises'
import { networkInterfaces } from 'node:os'
import { join } from 'node:path'
import { setFlagsFromString } from 'node:v8'
import { demoAccounts, seedDemo } from '../demo/seed.ts'
import { isStoodInFor } from '../functions/shared/telegram/stand-in.ts'
import { makeAdministrator } from '../server/administrator.ts'
import { startBackend, startSite } from '../server/backend.ts'
import { holdDataFolder, readSecret } from '../server/data-folder.ts'
import type { Database } from '../server/database/database.ts'
import { openEmbedded } from '../server/database/embedded-database.ts'
import { prepareDatabase } from '../server/database/prepare.ts'
import { openServer } from '../server/database/server-database.ts'
import type { Door } from '../server/http/front-door.ts'
import { logWithoutWaiting } from '../server/log.ts'
import { readSettings, type Settings } from '../server/settings.ts'
import { createTokens } from '../server/tokens.ts'
import { tendDemoAccounts } from './demo-accounts.ts'
import { describeSites, findDoubts } from './describe-sites.ts'
import { createGameServer } from './game-server.ts'
import { endWithParent } from './parent.ts'
import { startScheduler } from './scheduler.ts'

// What large requests leave behind is collected soon. By itself, the heap would first grow to four times what is in use.
setFlagsFromString('--heap-growing-percent=20')

/** Undoes one step of the start; run from the last to the first. */
type Ending = () => Promise<unknown>

interface Started {
  door: Door
  /** What there is to say about the demo accounts' password; null without such accounts. */
  demoPassword: string | null
}

async function start(settings: Settings, endings: Ending[]): Promise<Started> {
  if (settings.backendUrl) return { door: await startSite(settings), demoPassword: null }
  const { dataDir, databaseUrl } = settings
  endings.push(await holdDataFolder(dataDir, `http://${settings.host}:${settings.port}`))
  // A port that is taken is better known now than after the database has been made.
  await (await startSite(settings)).close()
  if (process.argv.includes('--reset')) await reset(settings)
  const database = await (databaseUrl ? openNamed(databaseUrl) : openEmbedded(join(dataDir, 'postgres')))
  endings.push(() => database.close())
  // After the database, so that a folder with a secret has had one.
  const secret = await readSecret(dataDir)
  await prepareDatabase(database)
  if (settings.demo && (await isEmpty(database))) {
    console.log('Filling the new database with the demo club…')
    await seedDemo(database, settings)
  }
  if (settings.adminEmail && !(await makeAdministrator(database.run, settings.adminEmail)))
    console.warn(
      `ADMIN_EMAIL: nobody has confirmed ${settings.adminEmail} yet. Sign up with it, or have a new password sent to it, ` +
        'open the link of the letter (without a mail sender it stands in this log), press the button there, then start again',
    )
  const tokens = createTokens(secret, settings.backendAnonKey)
  const demoPassword = await tendDemoAccounts(database, settings)
  const gameServer = createGameServer()
  const door = await startBackend({ settings, database, tokens }, gameServer.upgrade)
  // On a slow machine the first answer takes seconds, and no page waits so long for its title.
  await fetch(`${door.url}/rest/v1/clans?select=id&limit=1&apikey=${settings.backendAnonKey}`)
  const stopScheduler = startScheduler({ url: door.url, serviceKey: tokens.serviceKey })
  // Two servers would deal two hands at one table.
  if (!process.env.GAME_SERVER_URL)
    gameServer.start({ url: door.url, serviceKey: tokens.serviceKey, anonKey: settings.backendAnonKey })
  return {
    demoPassword,
    door: {
      ...door,
      async close() {
        stopScheduler()
        await gameServer.close()
        await door.close()
      },
    },
  }
}

async function openNamed(address: string): Promise<Database> {
  const database = await openServer(address).catch(({ message }: Error) => {
    const remedy = message.includes('certificate') ? '. If it signs its own, add ?sslmode=no-verify' : ''
    throw new Error(`The database that DATABASE_URL names cannot be used: ${message}${remedy}`)
  })
  const { rows } = await database.run(`select where lower('Ж') = 'ж'`)
  if (!rows.length)
    console.warn(
      'DATABASE_URL: this database knows no Russian letters, so searches miss names. SERVER.md says how to create one that does',
    )
  return database
}

async function reset({ dataDir, databaseUrl }: Settings) {
  if (databaseUrl) throw new Error('DATABASE_URL names a server: empty that database there, not from here')
  // The earlier kind of database was called so.
  for (const part of ['postgres', 'database', 'files', 'secret'])
    await rm(join(dataDir, part), { recursive: true, force: true })
}

async function isEmpty({ run }: Database): Promise<boolean> {
  return !(await run('select from auth.users limit 1')).rows.length
}

function welcome(settings: Settings, { door, demoPassword }: Started) {
  // While the source is being worked on, the page comes from another server.
  const url = process.env.PAGE_URL ?? door.url
  const others = settings.host === '0.0.0.0' ? Object.values(networkInterfaces()).flat() : []
  console.log(`\nTavrello is ready: ${url}`)
  for (const one of others) {
    if (one?.family === 'IPv4' && !one.internal) {
      console.log(`On other devices:  http://${one.address}:${new URL(url).port}`)
    }
  }
  for (const site of describeSites()) console.log(`  ${site}`)
  for (const fault of findDoubts()) console.warn(fault)
  // A bot opens it from Telegram; until there is one, this page does.
  if (!settings.backendUrl && isStoodInFor('TELEGRAM_BOT_TOKEN'))
    console.log(`Telegram mini app: ${url}/functions/v1/local-telegram`)
  if (!demoPassword) return
  console.log(`\nDemo accounts, ${demoPassword}:`)
  for (const { email, about } of demoAccounts) console.log(`  ${email.padEnd(26)} ${about}`)
}

const notHere = 'This machine does not have the address that HOST names'
const portFaults: Record<string, string> = {
  EADDRINUSE: 'Its port is taken by another program. Choose another, for example: PORT=4001 npm start',
  EACCES: 'This account may not listen on that port. Choose one above 1024, for example: PORT=4000 npm start',
  EADDRNOTAVAIL: notHere,
  ENOTFOUND: notHere,
}

const notOurs = 'belongs to another account. Start as that one, or name a folder of your own in DATA_DIR'
const fileFaults: Record<string, string> = {
  EACCES: notOurs,
  EPERM: notOurs,
  EROFS: 'cannot be written to. Name another folder in DATA_DIR',
  ENOSPC: 'lies on a disk that is full. Make room there, or name another folder in DATA_DIR',
}

function explain({ code = '', syscall, path, message, cause }: NodeJS.ErrnoException): string {
  if ((cause as Error | undefined)?.message === 'bad port')
    return 'Browsers refuse that port, since other services use it. Choose another, for example: PORT=4001 npm start'
  if (syscall === 'listen' || syscall === 'getaddrinfo') return portFaults[code] ?? message
  return path && fileFaults[code] ? `${path} ${fileFaults[code]}` : message
}

const endings: Ending[] = []
let isEnding = false

async function end(code: number) {
  if (isEnding) return
  isEnding = true
  for (const ending of endings.reverse()) await ending().catch((error) => console.error(error))
  process.exit(code)
}

process.on('SIGINT', () => end(0))
process.on('SIGTERM', () => end(0))
endWithParent(() => end(0))
// Whoever read what it says may have gone; that is no reason to end.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
logWithoutWaiting()

try {
  const settings = readSettings()
  const started = await start(settings, endings)
  endings.push(() => started.door.close())
  welcome(settings, started)
} catch (error) {
  // Whoever ends it during the start has taken away what the rest needs.
  if (!isEnding) console.error(`\nTavrello could not start. ${explain(error as NodeJS.ErrnoException)}`)
  await end(1)
}

import { randomInt, randomUUID } from 'node:crypto'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { logWithoutWaiting } from '../server/log.ts'
import { readAsMeant } from '../server/setting-kinds.ts'
import { machineClock } from './clock.ts'
import { createHealth } from './health.ts'
import { createPractice } from './practice.ts'
import { createRecords } from './records.ts'
import { createSockets } from './sockets.ts'
import { createTables } from './tables.ts'

/**
 * Deals at the online tables. It knows its backend by address and service key alone, so it runs beside the embedded
 * one, which starts it, as well as beside a hosted one.
 */

// Whoever started it has gone, and with it the backend whose key this is. That may have been while this program was being loaded.
process.on('disconnect', () => process.exit())
if (process.connected === false) process.exit()

readAsMeant(process.env)

function setting(name: string): string {
  const value = process.env[name]
  if (!value) throw new Error(`The game server needs ${name}`)
  return value
}

const HANDS_END_WITHIN_MS = 8000

const host = process.env.HOST || '127.0.0.1'
const backend = {
  url: setting('BACKEND_URL'),
  serviceKey: setting('BACKEND_SERVICE_KEY'),
  anonKey: setting('BACKEND_ANON_KEY'),
}
const records = createRecords(backend, process.env.GAME_SERVER_ID || randomUUID())
const health = createHealth(Date.now)
const server = createServer(async ({ url }, response) => {
  const report = url === '/health' ? health.report(await tables.readOpen()) : null
  response.writeHead(report ? 200 : 404, { 'content-type': 'application/json' })
  response.end(JSON.stringify(report ?? {}))
})
await new Promise<void>((ready) => server.listen(Number(process.env.PORT || 0), host, ready))
const { port } = server.address() as AddressInfo
const address = process.env.GAME_SERVER_ADDRESS || `${host}:${port}`
const means = {
  clock: machineClock(Number(process.env.GAME_SPEED) || 1),
  draw: randomInt,
  handEnded: health.handEnded,
}
const tables = createTables({ ...means, records }, address, health)
const sockets = createSockets(records, tables, createPractice(means))
server.on('upgrade', (request, stream, head) => {
  stream.on('error', () => stream.destroy())
  sockets.upgrade(request, stream, head).catch(() => stream.destroy())
})
await tables.start()

let isEnding = false
async function end() {
  if (isEnding) return
  isEnding = true
  await Promise.race([tables.close(), new Promise((done) => setTimeout(done, HANDS_END_WITHIN_MS))])
  sockets.close()
  process.exit()
}
process.on('SIGTERM', end)
process.on('SIGINT', end)
// Whoever read what it says may have gone; that is no reason to end a hand.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
logWithoutWaiting()
const tellParent = () => process.send?.({ port })
process.on('message', tellParent)
tellParent()

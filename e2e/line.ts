import { type AddressInfo, createConnection, createServer, type Socket } from 'node:net'
import { Transform } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Route } from '@playwright/test'

/** There and back, as in a cellar. */
const SLOW_MS = { from: 400, to: 1400 }

/** One device's way to the server, which breaks like those in a crowded hall, and is as slow when asked to be. */
export async function openLine() {
  const ends = new Set<Socket>()
  let isSlow = false
  const halfWay = () => (isSlow ? (SLOW_MS.from + Math.random() * (SLOW_MS.to - SLOW_MS.from)) / 2 : 0)
  /** Each piece takes a time of its own. They keep their order here, but not to those of the device's other connections. */
  function takeTime() {
    let last = Promise.resolve()
    return new Transform({
      transform(piece, _, next) {
        const arrivesAt = Date.now() + halfWay()
        last = last.then(() => sleep(Math.max(0, arrivesAt - Date.now()))).then(() => void this.push(piece))
        next()
      },
      flush: (end) => void last.then(() => end()),
    })
  }
  const server = createServer((device) => {
    const backend = createConnection(Number(process.env.E2E_PORT), '127.0.0.1')
    device.pipe(takeTime()).pipe(backend).pipe(takeTime()).pipe(device)
    for (const end of [device, backend]) {
      ends.add(end)
      end.on('error', () => end.destroy())
      end.on('close', () => ends.delete(end))
    }
  })
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  const cut = () => {
    for (const end of ends) end.destroy()
  }
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** From now on every answer, and what is told live, takes about a second. */
    slowDown() {
      isSlow = true
    },
    cut,
    /** As a router does that forgets its connections: nobody is told, and both ends wait for an answer. */
    forget() {
      for (const end of ends) end.unpipe()
    },
    close() {
      cut()
      server.close()
    },
  }
}

/** For `page.route`: what was sent arrives, and its answer doesn't. */
export async function loseAnswer(route: Route) {
  await route.fetch()
  await route.abort()
}

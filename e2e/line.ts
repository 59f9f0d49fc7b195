import { type AddressInfo, createConnection, createServer, type Socket } from 'node:net'
import type { Route } from '@playwright/test'

/** One device's way to the server, which breaks like those in a crowded hall. */
export async function openLine() {
  const ends = new Set<Socket>()
  const server = createServer((device) => {
    const backend = createConnection(Number(process.env.E2E_PORT), '127.0.0.1')
    device.pipe(backend).pipe(device)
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

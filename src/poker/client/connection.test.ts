/*
 * Drives a connection through repeated failures with a fake socket and clock, to check how long it
 * waits before each new try. The clock only keeps the latest delay and its work, so the test
 * decides when a retry happens.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { createConnection } from './connection.ts'

const sockets: Socket[] = []
class Socket {
  onclose?: (event: object) => void
  constructor() {
    sockets.push(this)
  }
  close() {}
}
vi.stubGlobal('WebSocket', Socket)
afterAll(() => vi.unstubAllGlobals())

it('asks a server that is away ever more seldom, and often again once there is news of it', async () => {
  let wait = 0
  let tryAgain = () => {}
  const connection = createConnection({
    address: 'ws://test?',
    clock: {
      now: () => 0,
      after(ms, work) {
        wait = ms
        tryAgain = work
        return () => {}
      },
    },
    readToken: async () => null,
    onStatus() {},
    onMessage() {},
  })
  async function waitAfter(connect: () => void) {
    const before = sockets.length
    connect()
    // The socket is made only after the token has been read, so closing it must wait until then.
    await vi.waitUntil(() => sockets.length > before, { interval: 1 })
    sockets.at(-1)?.onclose?.({ code: 1006, reason: '' })
    return wait
  }
  const waits = [await waitAfter(connection.connect)]
  for (let tries = 0; tries < 4; tries++) waits.push(await waitAfter(tryAgain))
  expect(waits).toEqual([1000, 2000, 5000, 10_000, 30_000])
  // Waking resets the count of attempts: after 30,000 the delay is 1000 again.
  expect(await waitAfter(connection.wake)).toBe(1000)
})

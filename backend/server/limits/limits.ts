import type { IncomingMessage } from 'node:http'
import { type Outgoing, Refusal } from '../http/exchange.ts'
import type { Exchange } from '../http/front-door.ts'
import { checkValues, isOpenFile, readBody } from '../http/wire.ts'
import type { Asker, WaitForProcess } from './fair-queue.ts'
import { createRoom } from './room.ts'

export const KB = 1024
export const MB = 1024 * KB

/** For bodies and answers that are under way. Smaller ones than this are not counted. */
const MEMORY = 32 * MB
const SMALL = 16 * KB
/** Read, checked and passed on to the database, a body takes several times its own size. */
const BODY_WEIGHT = 6

/** What the requests of one asker may take of the memory and everybody's time. */
export function createLimits(waitForProcess: WaitForProcess) {
  const enterMemory = createRoom(MEMORY)
  /** What goes to many is in memory once, and counts for the first of them. */
  const counted = new WeakSet<Uint8Array>()

  return (asker: Asker, exchange: Exchange) => {
    async function hold(bytes: number, weight = 1) {
      if (bytes < SMALL) return
      const leave = await enterMemory(asker, weight * bytes, exchange.abort)
      if (!leave)
        throw new Refusal(429, { code: '429', message: 'Too much at a time. Try again in a moment' })
      exchange.onEnd(leave)
    }
    return {
      async read(request: IncomingMessage, limit: number): Promise<Buffer> {
        const body = await readBody(request, limit, (bytes) => hold(bytes, BODY_WEIGHT))
        await waitForProcess(asker)
        checkValues(body)
        return body
      },
      async give(outgoing: Outgoing): Promise<Outgoing> {
        const { body } = outgoing
        if (isOpenFile(body) || !body || body.length < SMALL) return outgoing
        const isCounted = typeof body !== 'string' && counted.has(body)
        if (typeof body !== 'string') counted.add(body)
        if (!isCounted) await hold(body.length)
        // The same answer may be ready for hundreds at this moment.
        await waitForProcess(asker)
        return outgoing
      },
    }
  }
}

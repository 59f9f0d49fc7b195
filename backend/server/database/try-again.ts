import { setTimeout as sleep } from 'node:timers/promises'

const TRIES = 5
const PAUSE_MS = 40

/** Two were in each other's way, and the database has undone one of them: as if it had never begun. */
const isUndone = (error: unknown) => /^40(001|P01)$/.test((error as { code?: string }).code ?? '')

/** Does a whole transaction, and begins it anew when others were in its way. */
export async function tryAgain<T>(work: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    try {
      return await work()
    } catch (error) {
      if (!isUndone(error) || tries === TRIES) throw error
      await sleep(Math.random() * tries * PAUSE_MS)
    }
  }
}

const RESTART_MS = 5000
const LOOK_EVERY_MS = 100

/** Nothing has begun yet: the database is being started again. */
const isStarting = (error: unknown) => /^(ECONNREFUSED|57P03)$/.test((error as { code?: string }).code ?? '')

/** Waits for a database that is just being started again, but keeps nobody waiting for one that is away. */
export function createPatience() {
  let awaySince: number | undefined
  return async <T>(connect: () => Promise<T>): Promise<T> => {
    for (;;) {
      try {
        const connected = await connect()
        awaySince = undefined
        return connected
      } catch (error) {
        awaySince ??= performance.now()
        if (!isStarting(error) || performance.now() - awaySince > RESTART_MS) throw error
        await sleep(LOOK_EVERY_MS)
      }
    }
  }
}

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

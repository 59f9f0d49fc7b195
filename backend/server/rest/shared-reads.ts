import type { Stop } from '../database/database.ts'

interface Asked<T> {
  resolve(answer: T): void
  reject(error: unknown): void
}

/**
 * Screens that follow the same thing ask the same question when it changes. While one of them is being answered the others
 * gather, and one more answer serves them all: the first may be too old for who asked after it had begun.
 */
export function createSharedReads<T>() {
  const questions = new Map<string, Asked<T>[]>()

  /** `queue` puts the question once the asker has a place at the database. */
  return (
    key: string,
    queue: (work: (stop?: Stop) => Promise<void>) => Promise<void>,
    put: (stop?: Stop) => Promise<T>,
  ): Promise<T> =>
    new Promise((resolve, reject) => {
      const own = { resolve, reject }
      const others = questions.get(key)
      if (others) {
        others.push(own)
        return
      }
      queue(async (stop) => {
        // Somebody else may have begun to ask it meanwhile.
        const waiting = questions.get(key)
        if (waiting) {
          waiting.push(own)
          return
        }
        for (let asked: Asked<T>[] = [own]; asked.length; asked = questions.get(key) ?? []) {
          questions.set(key, [])
          if (stop) stop.since = performance.now()
          try {
            const answer = await put(stop)
            for (const one of asked) one.resolve(answer)
          } catch (error) {
            for (const one of asked) one.reject(error)
          }
        }
        questions.delete(key)
      }).catch(reject)
    })
}

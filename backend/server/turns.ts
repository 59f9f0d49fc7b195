import { Refusal } from './exchange.ts'

const MOST_WAITING = 500

/**
 * Does only so much for one asker at a time; what he wants beyond that waits in its order. However long somebody's
 * questions take, there is room for those of others.
 */
export function createTurns(most: number) {
  const lines = new Map<string, { busy: number; waiting: (() => void)[] }>()
  return async <T>(asker: string, work: () => Promise<T>): Promise<T> => {
    const line = lines.get(asker) ?? { busy: 0, waiting: [] }
    lines.set(asker, line)
    if (line.waiting.length >= MOST_WAITING)
      throw new Refusal(429, {
        code: '429',
        message: 'Too many requests at a time',
        details: null,
        hint: null,
      })
    if (line.busy < most) line.busy++
    else await new Promise<void>((called) => line.waiting.push(called))
    try {
      return await work()
    } finally {
      const next = line.waiting.shift()
      if (next) next()
      else if (!--line.busy) lines.delete(asker)
    }
  }
}

import { Refusal } from './exchange.ts'

interface Line {
  busy: number
  waiting: (() => void)[]
}

/** Work that may be given up for others says how, once it has begun. */
export interface Stop {
  since: number
  now?: () => void
}

interface Options {
  /** How much is done at a time for one asker, and for all of them. */
  each: number
  all: number
  /** Whether what takes long is given up when others wait for its place. */
  givesWay?: boolean
}

const MOST_WAITING = 500
const LOOK_EVERY_MS = 100
const LONG_MS = 1000
const GREEDY_MS = 6000

/**
 * Does only so much at a time; what askers want beyond that waits, and each asker's in turn. However much one of them
 * asks for and however long it takes, there is room for others.
 */
export function createTurns({ each, all, givesWay = false }: Options) {
  const lines = new Map<string, Line>()
  const running = new Set<{ asker: string; stop: Stop }>()
  let busy = 0
  let looking: NodeJS.Timeout | undefined

  /** Whoever has the least under way comes first, and of several the one who had his last turn before them. */
  function callNext() {
    while (busy < all) {
      const [next] = [...lines]
        .filter(([, line]) => line.waiting.length && line.busy < each)
        .sort(([, a], [, b]) => a.busy - b.busy)
      if (!next) return
      const [asker, line] = next
      lines.delete(asker)
      lines.set(asker, line)
      line.busy++
      busy++
      line.waiting.shift()?.()
    }
  }

  /** The longest work of whoever has the most time under way, if that is more than anybody needs. */
  function stopLongest() {
    if (busy < all) {
      clearInterval(looking)
      looking = undefined
      return
    }
    const now = Date.now()
    const taken = (asker: string) =>
      [...running].reduce((sum, work) => sum + (work.asker === asker ? now - work.stop.since : 0), 0)
    const [longest] = [...running]
      .filter(({ asker, stop }) => stop.since < now - LONG_MS && taken(asker) > GREEDY_MS && stop.now)
      .sort((a, b) => taken(b.asker) - taken(a.asker) || a.stop.since - b.stop.since)
    longest?.stop.now?.()
    if (longest) longest.stop.now = undefined
  }

  return async <T>(asker: string, work: (stop: Stop) => Promise<T>): Promise<T> => {
    const line = lines.get(asker) ?? { busy: 0, waiting: [] }
    if (line.waiting.length >= MOST_WAITING)
      throw new Refusal(429, {
        code: '429',
        message: 'Too many requests at a time',
        details: null,
        hint: null,
      })
    lines.set(asker, line)
    if (busy < all && line.busy < each) {
      line.busy++
      busy++
    } else {
      if (givesWay && busy >= all) looking ??= setInterval(stopLongest, LOOK_EVERY_MS)
      await new Promise<void>((called) => line.waiting.push(called))
    }
    const own = { asker, stop: { since: Date.now() } }
    running.add(own)
    try {
      return await work(own.stop)
    } finally {
      running.delete(own)
      line.busy--
      busy--
      if (!line.busy && !line.waiting.length) lines.delete(asker)
      if (lines.size) callNext()
    }
  }
}

/**
 * Lets askers take turns at what keeps the whole process busy: one piece of work each time round, and between two pieces
 * whatever else has arrived is looked at.
 */
export function createRounds() {
  const takeTurn = createTurns({ each: 1, all: 1 })
  return (asker: string) =>
    new Promise<void>((called, failed) => {
      takeTurn(asker, async () => {
        called()
        await new Promise(setImmediate)
      }).catch(failed)
    })
}

export type TakeRound = ReturnType<typeof createRounds>

import type { Stop } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'

/** For whom something is done: an account (all callers without one count as one) and the line that it calls over. */
export interface Asker {
  line?: string
  account?: string
}

interface Group {
  busy: number
}

interface Account extends Group {
  most: number
  waiting: { begin(): void; isPress: boolean }[]
}

interface Line extends Group {
  accounts: Map<string, Account>
}

interface Options {
  /** How much is done at a time for one account, for one line, and for all of them. */
  each: number
  /** For all callers of a line who have no account, where that is more. */
  visitors?: number
  line?: number
  all: number
  /** Whether work that takes long is stopped when others wait for its place. */
  givesWay?: boolean
}

/** Of one account; visitors can't be told apart. */
const MOST_WAITING = 500
const LOOK_EVERY_MS = 100
const LONG_MS = 1000
/** Whoever's work has taken longer than this for each place that he may fill loses the longest of it to those who wait. */
const GREEDY_MS = 1500

/** Whoever has the least under way comes next, and of several the one who has waited longest since he was last served. */
function findNext<One extends Group>(
  groups: Map<string, One>,
  mayGo: (one: One) => boolean,
): One | undefined {
  let next: One | undefined
  for (const one of groups.values()) if (mayGo(one) && !(next && next.busy <= one.busy)) next = one
  return next
}

/** The order of the map is that in which its groups were last served. */
function putLast<One extends Group>(groups: Map<string, One>, name: string, one: One) {
  groups.delete(name)
  groups.set(name, one)
}

/**
 * Does only so much at a time; the rest waits. Lines are served one after the other, and so are the accounts of a line.
 * However much somebody asks for, with however many accounts, others are not kept waiting by it. On each line a press, one
 * for each account at a time, goes before what hundreds of screens there read by themselves.
 */
export function createFairQueue({ each, visitors = each, all, line: most = all, givesWay = false }: Options) {
  const lines = new Map<string, Line>()
  const running = new Set<{ line: Line; account: Account; stop: Stop }>()
  let looking: NodeJS.Timeout | undefined

  const mayGo = ({ busy, most, waiting }: Account) => busy < most && waiting.length > 0
  const hasPressed = ({ busy, waiting }: Account) => !busy && waiting.some(({ isPress }) => isPress)
  const isFull = (line: Line) => running.size >= all || line.busy >= most

  function callWaiting() {
    for (;;) {
      const line = findNext(lines, (one) => !isFull(one) && [...one.accounts.values()].some(mayGo))
      const account = line && (findNext(line.accounts, hasPressed) ?? findNext(line.accounts, mayGo))
      if (!account) return
      const press = account.waiting.findIndex(({ isPress }) => isPress)
      account.waiting.splice(Math.max(0, press), 1)[0]?.begin()
    }
  }

  /** Stops the longest work of whoever takes the most time, if that is more than anybody needs. */
  function stopLongest() {
    const full = [...running].filter(({ line }) => isFull(line))
    if (!full.length) {
      clearInterval(looking)
      looking = undefined
      return
    }
    const now = performance.now()
    const taken = (whose: (typeof full)[number], by: 'line' | 'account') =>
      full.reduce((sum, work) => sum + (work[by] === whose[by] ? now - work.stop.since : 0), 0)
    // What a whole line takes counts only when everything is busy: a full hall slows itself down, and nobody else.
    const greedOf = (work: (typeof full)[number]) =>
      Math.max(taken(work, 'account') / each, running.size < all ? 0 : taken(work, 'line') / most)
    const [longest] = full
      .filter((work) => work.stop.now && work.stop.since < now - LONG_MS && greedOf(work) > GREEDY_MS)
      .sort((a, b) => greedOf(b) - greedOf(a) || a.stop.since - b.stop.since)
    longest?.stop.now?.()
    if (longest) longest.stop.now = undefined
  }

  return async <T>(asker: Asker, work: (stop: Stop) => Promise<T>, isPress = false): Promise<T> => {
    const { line: lineName = '', account: name = '' } = asker
    const line = lines.get(lineName) ?? { busy: 0, accounts: new Map<string, Account>() }
    const account = line.accounts.get(name) ?? { busy: 0, most: name ? each : visitors, waiting: [] }
    if (name && account.waiting.length >= MOST_WAITING)
      throw new Refusal(429, {
        code: '429',
        message: 'Too many requests at a time',
        details: null,
        hint: null,
      })
    lines.set(lineName, line)
    line.accounts.set(name, account)
    const own = { line, account, stop: { since: 0 } }
    const begin = () => {
      putLast(lines, lineName, line)
      putLast(line.accounts, name, account)
      line.busy++
      account.busy++
      own.stop.since = performance.now()
      running.add(own)
    }
    if (account.busy < account.most && !isFull(line)) begin()
    else {
      if (givesWay && account.busy < account.most) looking ??= setInterval(stopLongest, LOOK_EVERY_MS)
      await new Promise<void>((called) =>
        account.waiting.push({
          isPress,
          begin() {
            begin()
            called()
          },
        }),
      )
    }
    try {
      return await work(own.stop)
    } finally {
      running.delete(own)
      line.busy--
      account.busy--
      if (!account.busy && !account.waiting.length) line.accounts.delete(name)
      if (!line.accounts.size) lines.delete(lineName)
      if (lines.size) callWaiting()
    }
  }
}

/**
 * For work that keeps the whole process busy, such as reading a large body. The result waits until the asker may do one
 * piece of it. Between two pieces the process looks at everything else that has arrived.
 */
export function createProcessQueue() {
  const queue = createFairQueue({ each: 1, all: 1 })
  return (asker: Asker) =>
    new Promise<void>((called, failed) => {
      queue(asker, async () => {
        called()
        await new Promise(setImmediate)
      }).catch(failed)
    })
}

export type WaitForProcess = ReturnType<typeof createProcessQueue>

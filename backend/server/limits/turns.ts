import { Refusal } from '../http/exchange.ts'

/** Who wants something: an account, or together all who have none, and the line that he uses. */
export interface Asker {
  line?: string
  account?: string
}

interface Group {
  busy: number
}

interface Account extends Group {
  waiting: (() => void)[]
}

interface Line extends Group {
  accounts: Map<string, Account>
}

/** Work that may be given up for others says how, once it has begun. */
export interface Stop {
  since: number
  now?: () => void
}

interface Options {
  /** How much is done at a time for one account, for one line, and for all of them. */
  each: number
  line?: number
  all: number
  /** Whether what takes long is given up when others wait for its place. */
  givesWay?: boolean
}

const MOST_WAITING = 500
const LOOK_EVERY_MS = 100
const LONG_MS = 1000
/** For each place that somebody may have. */
const GREEDY_MS = 1500

/** Whoever has the least under way comes next, and of several the one who had his last turn before them. */
function findNext<One extends Group>(
  groups: Map<string, One>,
  mayGo: (one: One) => boolean,
): One | undefined {
  let next: One | undefined
  for (const one of groups.values()) if (mayGo(one) && !(next && next.busy <= one.busy)) next = one
  return next
}

/** The order of a map tells who had his last turn before others. */
function putLast<One extends Group>(groups: Map<string, One>, name: string, one: One) {
  groups.delete(name)
  groups.set(name, one)
}

/**
 * Does only so much at a time; what askers want beyond that waits. Lines take turns, and on each line its accounts:
 * however much somebody asks for, with however many accounts and however long it takes, there is room for others.
 */
export function createTurns({ each, all, line: most = all, givesWay = false }: Options) {
  const lines = new Map<string, Line>()
  const running = new Set<{ line: Line; account: Account; stop: Stop }>()
  let looking: NodeJS.Timeout | undefined

  const mayGo = ({ busy, waiting }: Account) => busy < each && waiting.length > 0
  const isFull = (line: Line) => running.size >= all || line.busy >= most

  function callWaiting() {
    for (;;) {
      const line = findNext(lines, (one) => !isFull(one) && [...one.accounts.values()].some(mayGo))
      const call = line && findNext(line.accounts, mayGo)?.waiting.shift()
      if (!call) return
      call()
    }
  }

  /** The longest work of whoever has the most time under way, if that is more than anybody needs. */
  function stopLongest() {
    const full = [...running].filter(({ line }) => isFull(line))
    if (!full.length) {
      clearInterval(looking)
      looking = undefined
      return
    }
    const now = Date.now()
    const taken = (whose: (typeof full)[number], by: 'line' | 'account') =>
      full.reduce((sum, work) => sum + (work[by] === whose[by] ? now - work.stop.since : 0), 0)
    // A hall whose people are slowed down by each other is no reason to stop one of them.
    const greedOf = (work: (typeof full)[number]) =>
      Math.max(taken(work, 'account') / each, running.size < all ? 0 : taken(work, 'line') / most)
    const [longest] = full
      .filter((work) => work.stop.now && work.stop.since < now - LONG_MS && greedOf(work) > GREEDY_MS)
      .sort((a, b) => greedOf(b) - greedOf(a) || a.stop.since - b.stop.since)
    longest?.stop.now?.()
    if (longest) longest.stop.now = undefined
  }

  return async <T>(asker: Asker, work: (stop: Stop) => Promise<T>): Promise<T> => {
    const { line: lineName = '', account: name = '' } = asker
    const line = lines.get(lineName) ?? { busy: 0, accounts: new Map<string, Account>() }
    const account = line.accounts.get(name) ?? { busy: 0, waiting: [] }
    if (account.waiting.length >= MOST_WAITING)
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
      own.stop.since = Date.now()
      running.add(own)
    }
    if (account.busy < each && !isFull(line)) begin()
    else {
      if (givesWay && account.busy < each) looking ??= setInterval(stopLongest, LOOK_EVERY_MS)
      await new Promise<void>((called) =>
        account.waiting.push(() => {
          begin()
          called()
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
 * Lets askers take turns at what keeps the whole process busy: one piece of work each time round, and between two pieces
 * whatever else has arrived is looked at.
 */
export function createRounds() {
  const takeTurn = createTurns({ each: 1, all: 1 })
  return (asker: Asker) =>
    new Promise<void>((called, failed) => {
      takeTurn(asker, async () => {
        called()
        await new Promise(setImmediate)
      }).catch(failed)
    })
}

export type TakeRound = ReturnType<typeof createRounds>

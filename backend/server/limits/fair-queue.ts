import type { Stop } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'
import { createUsage } from './usage.ts'

/** For whom something is done: an account (all callers without one count as one) and the line that it calls over. */
export interface Asker {
  line?: string
  /** Those of a line who could have come with any number of accounts stand apart from the others. */
  crowd?: string
  account?: string
}

interface Group {
  name: string
  busy: number
  /** Rises each time that it is served. */
  turn: number
}

/** A line, or a crowd there. */
interface Place extends Group {
  accounts: number
}

interface Account extends Group {
  line: Place
  crowd: Place
  most: number
  presses: (() => void)[]
  reads: (() => void)[]
}

interface Options {
  /** How much is done at a time for one account, for one line, and for all of them. */
  each: number
  /** For all callers of a line who have no account, where that is more. */
  visitors?: number
  line?: number
  all: number
  /** Whether every other place goes to whoever has used the least time lately; else all go to whoever waits longest. */
  byUse?: boolean
  /** Whether work that takes long is stopped when others wait for its place. */
  givesWay?: boolean
}

/** Of one account; visitors can't be told apart. */
const MOST_WAITING = 500
const LOOK_EVERY_MS = 100
const LONG_MS = 1000
/** Whoever's work has taken longer than this for each place that he may fill loses the longest of it to those who wait. */
const GREEDY_MS = 1500

const isWaiting = ({ presses, reads }: Account) => presses.length + reads.length > 0
const hasPressed = ({ busy, presses }: Account) => !busy && presses.length > 0

/**
 * Does only so much at a time; the rest waits. Lines are served one after the other, and so are the crowds of a line. In each, a
 * press, one for each account at a time, goes before what hundreds of screens read by themselves. So nobody is kept waiting by
 * what somebody else asks for, with however many accounts.
 */
export function createFairQueue({
  each,
  visitors = each,
  all,
  line: most = all,
  byUse = false,
  givesWay = false,
}: Options) {
  const places = new Map<string, Place>()
  const accounts = new Map<string, Account>()
  const pressing = createUsage()
  const reading = createUsage()
  const running = new Set<{ line: Place; account: Account; stop: Stop }>()
  let turn = 0
  let looking: NodeJS.Timeout | undefined

  const isFull = (line: Place) => running.size >= all || line.busy >= most
  const mayGo = ({ busy, most, line }: Account) => busy < most && !isFull(line)

  const comparePlaces = (one: Place, other: Place) => one.busy - other.busy || one.turn - other.turn
  /** Below zero where the first one is served first. */
  function compare(one: Account, other: Account): number {
    if (one.line !== other.line) return comparePlaces(one.line, other.line)
    if (one.crowd !== other.crowd) return comparePlaces(one.crowd, other.crowd)
    const isPress = hasPressed(one)
    if (isPress !== hasPressed(other)) return isPress ? -1 : 1
    // New names cost nothing, so whoever has used something would wait for ever behind them.
    const isByUse = byUse && turn % 2 === 0
    const usedBy = ({ name, most }: Account) => (isByUse ? (isPress ? pressing : reading).of(name) / most : 0)
    return one.busy - other.busy || usedBy(one) - usedBy(other) || one.turn - other.turn
  }

  function callWaiting() {
    for (;;) {
      let next: Account | undefined
      for (const one of accounts.values())
        if (isWaiting(one) && mayGo(one) && !(next && compare(next, one) < 0)) next = one
      const begin = next?.presses.shift() ?? next?.reads.shift()
      if (!begin) return
      begin()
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

  function findPlace(name: string): Place {
    const place = places.get(name) ?? { name, busy: 0, turn: ++turn, accounts: 0 }
    places.set(name, place)
    return place
  }

  function findAccount({ line = '', crowd = '', account = '' }: Asker): Account {
    const name = `${line} ${crowd} ${account}`
    const known = accounts.get(name)
    if (known) return known
    const added = {
      name,
      busy: 0,
      turn: ++turn,
      line: findPlace(line),
      crowd: findPlace(`${line} ${crowd}`),
      most: account ? each : visitors,
      presses: [],
      reads: [],
    }
    accounts.set(name, added)
    for (const place of [added.line, added.crowd]) place.accounts++
    return added
  }

  function forgetIdle(account: Account) {
    if (account.busy || isWaiting(account)) return
    accounts.delete(account.name)
    for (const place of [account.line, account.crowd]) if (!--place.accounts) places.delete(place.name)
  }

  return async <T>(asker: Asker, work: (stop: Stop) => Promise<T>, isPress = false): Promise<T> => {
    const account = findAccount(asker)
    const { line, crowd, presses, reads } = account
    if (asker.account && presses.length + reads.length >= MOST_WAITING)
      throw new Refusal(429, {
        code: '429',
        message: 'Too many requests at a time',
        details: null,
        hint: null,
      })
    const own = { line, account, stop: { since: 0 } }
    const begin = () => {
      turn++
      for (const group of [line, crowd, account]) {
        group.busy++
        group.turn = turn
      }
      own.stop.since = performance.now()
      running.add(own)
    }
    if (mayGo(account)) begin()
    else {
      if (givesWay && account.busy < account.most) looking ??= setInterval(stopLongest, LOOK_EVERY_MS)
      await new Promise<void>((called) =>
        (isPress ? presses : reads).push(() => {
          begin()
          called()
        }),
      )
    }
    try {
      return await work(own.stop)
    } finally {
      running.delete(own)
      for (const group of [line, crowd, account]) group.busy--
      const used = isPress ? pressing : reading
      used.add(account.name, performance.now() - own.stop.since)
      forgetIdle(account)
      callWaiting()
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

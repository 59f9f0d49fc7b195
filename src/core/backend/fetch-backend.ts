import { type Clocks, readClocks, startStopwatch } from '../device/clocks.ts'
import { pause } from '../pause.ts'
import {
  answerTime,
  comeOnline,
  isFromBackend,
  isOnline,
  look,
  lookUnlessHeard,
  noteAnswer,
  unanswered,
  unreachable,
} from './connection.ts'
import { knownTime } from './known-time.ts'
import { asOneDeed } from './same-deed.ts'
import { sendSeveral } from './send-several.ts'
import { getStoredSession } from './stored-session.ts'

/** Reason to doubt that an answer will come. */
const SLOW_MS = 2000
/** Once the connection is lost, a request that has waited for so long is ended. Until then the backend may only be busy. */
const LONGEST_WAIT_MS = 5500
/** While others are answered: the connection on which it went out may have died. Each time it takes longer. */
const REPEATED_AFTER_MS = 1500
/** Functions ask others, who take their time. */
const FUNCTION_REPEATED_AFTER_MS = 3000
/** Nobody waits any longer for a change. What rightly takes longer brings a limit of its own. */
const LONGEST_CHANGE_MS = 22_000
/** What is long fills the slowest line that is worth waiting for: letters in a millisecond. */
const SLOWEST = 20
/**
 * So many letters go out even if the page is loaded anew in that moment, of so many changes at once. Browsers grant them 64 KB
 * together, a letter takes up to three bytes, and what is beyond that doesn't go out at all.
 */
const OUTLIVES_PAGE = { letters: 1000, changes: 20 }
let outliving = 0
/** After a connection that broke. Each time it takes longer. */
const PAUSE_MS = 500
const LONGEST_PAUSE_MS = 4000
/** A bad line needs a few; when it breaks again and again, something else is wrong. */
const MOST_TRIES = 8
/** A backend that is only busy takes its time for any question, and twice the questions would keep it busy for longer. */
const SOONER = 4

/** The time comes along with any answer, so that a visit costs no question for it. */
function noteDate({ headers }: Response, askedAt: Clocks) {
  const date = Date.parse(headers.get('date') ?? '')
  if (date) knownTime.hearDate(date, askedAt)
}

/** Procedures that only read are called by a POST, too. */
const READS = /\/rpc\/(get|find|search|read|count|compare|open)_/
const RENEWS = /\bgrant_type=refresh_token\b/
/** Where a change is done only once, however often it comes under one key. */
const KNOWS_KEYS = /\/(rest|functions|auth)\/v1\//
/** Some procedures take a key, and remember it for longer. The name of a setting may stand there, too. */
const HAS_KEY = /"p_key":"[\da-f]{8}-/
/** Pushes, letters and posts. Nobody wants them twice, whatever else he does in between. */
const SENDS = /\/functions\/v1\/(send|post)-/

const isRead = (address: string, method = 'GET') =>
  method === 'GET' || method === 'HEAD' || READS.test(address) || RENEWS.test(address)

/**
 * One request at a time finds out whether its connection has died, and when it has, the others are repeated too. A busy
 * backend may answer a small question at once and still take long for each of them.
 */
let scout: (() => void) | undefined
const doubted = new Set<() => void>()

interface Patience {
  /** It may come twice. */
  repeatedAfter?: number
  endsAfter?: number
  /** How long it takes to be sent. */
  takes?: number
}

const ALWAYS = Number.POSITIVE_INFINITY

/** Fails when no answer comes. */
async function exchange(
  address: string,
  init: RequestInit,
  { repeatedAfter = ALWAYS, endsAfter = ALWAYS, takes = 0 }: Patience,
): Promise<Response> {
  const { signal } = init
  const request = new AbortController()
  const stop = () => request.abort(signal?.reason)
  if (signal?.aborted) stop()
  signal?.addEventListener('abort', stop)
  const askedAt = readClocks()
  const waited = startStopwatch()
  let copies = 0
  const { answer: firstAnswer, sendAgain } = sendSeveral(async () => {
    // The browser would let a second reading wait for what the first one stores.
    const cache = waited() < REPEATED_AFTER_MS ? init.cache : 'no-store'
    const isRepeated = copies++ > 0
    const keepalive = init.keepalive && !isRepeated
    const answer = await fetch(address, { ...init, cache, keepalive, signal: request.signal })
    // Another copy may get through.
    if (!isFromBackend(answer, address)) throw unreachable()
    // It is coming, however slowly.
    repeatedAfter = ALWAYS
    doubted.delete(sendAgain)
    if (isRepeated) for (const repeat of doubted) repeat()
    return { answer, content: await answer.blob() }
  })
  async function doubt() {
    if (waited() > endsAfter) return request.abort()
    if (isOnline()) await lookUnlessHeard()
    if (!isOnline() && waited() > LONGEST_WAIT_MS + takes) request.abort()
    else if (isOnline() && waited() > takes + Math.max(repeatedAfter, SOONER * answerTime())) {
      repeatedAfter *= 2
      scout ??= sendAgain
      if (scout === sendAgain) sendAgain()
      else doubted.add(sendAgain)
    }
  }
  const doubting = setInterval(doubt, SLOW_MS)
  try {
    const { answer, content } = await firstAnswer
    noteAnswer()
    noteDate(answer, askedAt)
    return new Response(content.size ? content : null, answer)
  } catch (error) {
    if (signal?.aborted) throw error
  } finally {
    clearInterval(doubting)
    doubted.delete(sendAgain)
    if (scout === sendAgain) scout = undefined
    signal?.removeEventListener('abort', stop)
    request.abort()
  }
  if (isOnline()) await look()
  throw unreachable()
}

/** Sends a change under its key until an answer comes, or for as long as somebody waits. */
async function change(address: string, init: RequestInit, key: string): Promise<Response> {
  const text = String(init.body ?? '')
  const takes = text.length / SLOWEST
  const longest = init.signal ? ALWAYS : LONGEST_CHANGE_MS + takes
  const headers = new Headers(init.headers)
  // Accounts that are hosted elsewhere take no header that they don't know.
  const isAccount = address.includes('/auth/')
  const place = isAccount ? `${address}${address.includes('?') ? '&' : '?'}press=${key}` : address
  if (!isAccount && !HAS_KEY.test(text)) headers.set('idempotency-key', key)
  const repeatedAfter = address.includes('/functions/') ? FUNCTION_REPEATED_AFTER_MS : REPEATED_AFTER_MS
  const waited = startStopwatch()
  for (let tries = 1; ; tries++) {
    const again = Math.min(PAUSE_MS * 2 ** (tries - 1), LONGEST_PAUSE_MS)
    const patience = { repeatedAfter, endsAfter: longest - waited(), takes }
    const keepalive = text.length < OUTLIVES_PAGE.letters && outliving < OUTLIVES_PAGE.changes
    outliving += Number(keepalive)
    try {
      return await exchange(place, { ...init, headers, keepalive }, patience)
    } catch {
      // Who stands in a lift needn't press again. What brings a limit of its own is taken care of elsewhere.
      if (!isOnline() && !init.signal) await Promise.race([comeOnline(), pause(longest - waited())])
      const isOver = tries === MOST_TRIES || waited() + again > longest
      if (isOver || init.signal?.aborted || !isOnline()) throw unanswered()
    } finally {
      outliving -= Number(keepalive)
    }
    await pause(again)
  }
}

/**
 * Every request to the backend. When it fails for want of an answer, `isOnline` knows the reason already. Nothing
 * goes out without a connection that would arrive when nobody expects it any more.
 */
export async function fetchBackend(input: RequestInfo | URL, init: RequestInit = {}): Promise<Response> {
  if (!isOnline()) await look()
  if (!isOnline()) throw unreachable()
  const address = input instanceof Request ? input.url : String(input)
  if (isRead(address, init.method)) return exchange(address, init, { repeatedAfter: REPEATED_AFTER_MS })
  if (!KNOWS_KEYS.test(address)) return exchange(address, init, { endsAfter: LONGEST_CHANGE_MS })
  const deed = [getStoredSession()?.user.id, init.method, address, init.body].join(' ')
  return asOneDeed(deed, (key) => change(address, init, key), SENDS.test(address))
}

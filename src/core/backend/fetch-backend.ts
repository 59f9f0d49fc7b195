import { type Clocks, readClocks, startStopwatch } from '../device/clocks.ts'
import {
  answerTime,
  isFromBackend,
  isOnline,
  look,
  lookUnlessHeard,
  noteAnswer,
  unreachable,
} from './connection.ts'
import { knownTime } from './known-time.ts'
import { sendSeveral } from './send-several.ts'

/** Reason to doubt that an answer will come. */
const SLOW_MS = 2000
/** Once the connection is lost, a request that has waited for so long is ended. Until then the backend may only be busy. */
const LONGEST_WAIT_MS = 5500
/** While others are answered: the connection on which it went out may have died. Each time it takes longer. */
const REPEATED_AFTER_MS = 1500
/** A backend that is only busy takes its time for any question, and twice the questions would keep it busy for longer. */
const SOONER = 4

/** The time comes along with any answer, so that a visit costs no question for it. */
function noteDate({ headers }: Response, askedAt: Clocks) {
  const date = Date.parse(headers.get('date') ?? '')
  if (date) knownTime.hearDate(date, askedAt)
}

const READS_OR_RENEWS = /\/rpc\/get_|\bgrant_type=refresh_token\b/
/** The key of a change; the name of a setting may stand there, too. */
const HAS_KEY = /"p_key":"[\da-f]{8}-/

/** What changes nothing, and what the backend does once however often it comes. */
const mayRepeat = (input: RequestInfo | URL, { method = 'GET', body }: RequestInit) =>
  !(input instanceof Request) &&
  (method === 'GET' ||
    method === 'HEAD' ||
    READS_OR_RENEWS.test(String(input)) ||
    (typeof body === 'string' && HAS_KEY.test(body)))

/**
 * One request at a time finds out whether its connection has died, and when it has, the others are repeated too. A busy
 * backend may answer a small question at once and still take long for each of them.
 */
let scout: (() => void) | undefined
const doubted = new Set<() => void>()

/**
 * Every request to the backend. When it fails for want of an answer, `isOnline` knows the reason already. Nothing
 * goes out without a connection that would arrive when nobody expects it any more.
 */
export async function fetchBackend(input: RequestInfo | URL, init: RequestInit = {}): Promise<Response> {
  if (!isOnline()) await look()
  if (!isOnline()) throw unreachable()
  const { signal, body } = init
  const address = input instanceof Request ? input.url : String(input)
  const request = new AbortController()
  const stop = () => request.abort(signal?.reason)
  if (signal?.aborted) stop()
  signal?.addEventListener('abort', stop)
  const askedAt = readClocks()
  const waited = startStopwatch()
  let repeatedAfter = mayRepeat(input, init) ? REPEATED_AFTER_MS : Number.POSITIVE_INFINITY
  let copies = 0
  const { answer: firstAnswer, sendAgain } = sendSeveral(async () => {
    // The browser would let a second reading wait for what the first one stores.
    const cache = waited() < REPEATED_AFTER_MS ? init.cache : 'no-store'
    const isRepeated = copies++ > 0
    const answer = await fetch(input, { ...init, cache, signal: request.signal })
    // It is coming, however slowly.
    repeatedAfter = Number.POSITIVE_INFINITY
    doubted.delete(sendAgain)
    if (isRepeated) for (const repeat of doubted) repeat()
    return { answer, content: await answer.blob() }
  })
  async function doubt() {
    if (isOnline()) await lookUnlessHeard()
    if (!isOnline() && waited() > LONGEST_WAIT_MS) request.abort()
    else if (isOnline() && waited() > Math.max(repeatedAfter, SOONER * answerTime())) {
      repeatedAfter *= 2
      scout ??= sendAgain
      if (scout === sendAgain) sendAgain()
      else doubted.add(sendAgain)
    }
  }
  // A file takes its time, and fills the line meanwhile.
  const isFile = body instanceof Blob || body instanceof FormData
  const doubting = isFile ? undefined : setInterval(doubt, SLOW_MS)
  try {
    const { answer, content } = await firstAnswer
    if (isFromBackend(answer, address)) {
      noteAnswer()
      noteDate(answer, askedAt)
      return new Response(content.size ? content : null, answer)
    }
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

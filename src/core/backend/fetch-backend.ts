import { type Clocks, readClocks, startStopwatch } from '../device/clocks.ts'
import { isFromBackend, isOnline, look, noteAnswer, unreachable } from './connection.ts'
import { knownTime } from './known-time.ts'

/** Reason to doubt that an answer will come. */
const SLOW_MS = 2000
/** Once the connection is lost, a request that has waited for so long is ended. Until then the backend may only be busy. */
const LONGEST_WAIT_MS = 5500

/** The time comes along with any answer, so that a visit costs no question for it. */
function noteDate({ headers }: Response, askedAt: Clocks) {
  const date = Date.parse(headers.get('date') ?? '')
  if (date) knownTime.hearDate(date, askedAt)
}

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
  async function doubt() {
    if (isOnline()) await look()
    if (!isOnline() && waited() > LONGEST_WAIT_MS) request.abort()
  }
  // A file takes its time, and fills the line meanwhile.
  const isFile = body instanceof Blob || body instanceof FormData
  const doubting = isFile ? undefined : setInterval(doubt, SLOW_MS)
  try {
    const answer = await fetch(input, { ...init, signal: request.signal })
    const content = await answer.blob()
    if (isFromBackend(answer, address)) {
      noteAnswer()
      noteDate(answer, askedAt)
      return new Response(content.size ? content : null, answer)
    }
  } catch (error) {
    if (signal?.aborted) throw error
  } finally {
    clearInterval(doubting)
    signal?.removeEventListener('abort', stop)
  }
  if (isOnline()) await look()
  throw unreachable()
}

import { readClocks, startStopwatch } from '../device/clocks.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { knownTime } from './known-time.ts'
import { sendSeveral } from './send-several.ts'
import { getStoredSession } from './stored-session.ts'

/** How long the backend may take to say that it is there; longer where the line has proved to be slow. */
const PATIENCE_MS = 3000
const LONGEST_PATIENCE_MS = 8000
/** A browser may hold half a dozen connections that have died, and each swallows one question. */
const ASKS_AGAIN_MS = 1000
const JUST_MS = 1500
/** After such a silence it is worth asking. */
const SILENCE_MS = 3000

/** The service worker marks a page that it took from the device because no server answered. */
const isStoredPage = globalThis.document?.documentElement.hasAttribute('data-stored') ?? false

/** The backend answers, somebody else does for it, or nobody. */
type Line = 'there' | 'away' | 'dead'

let line: Line = !isStoredPage && (globalThis.navigator?.onLine ?? true) ? 'there' : 'dead'
let patience = PATIENCE_MS
/** How long nobody has heard from it. */
let silence = () => Number.POSITIVE_INFINITY
let lastAnswerTime = 0
let looking: Promise<void> | undefined
let lookingAgain: ReturnType<typeof setTimeout> | undefined
const listeners = new Set<(isOnline: boolean) => void>()

/**
 * Whether the backend itself has answered. A proxy says with 502 to 504 that it is away, and the network of a hotel
 * answers everything with a page of its own.
 */
export function isFromBackend({ status, headers }: Response, address: string): boolean {
  const type = headers.get('content-type') ?? ''
  if (type.startsWith('text/html') && !address.includes('/storage/v1/')) return false
  // A function may have asked somebody else in vain.
  const isOwnWord = type.includes('json') && address.includes('/functions/v1/')
  return isOwnWord || status < 502 || status > 504
}

const TIME = `${BACKEND_URL}/rest/v1/rpc/get_backend_time`

async function askTime(token: string, signal: AbortSignal): Promise<Response> {
  const askedAt = readClocks()
  const headers = {
    apikey: BACKEND_ANON_KEY,
    Authorization: `Bearer ${token}`,
    'Content-Type': 'application/json',
  }
  const answer = await fetch(TIME, { method: 'POST', headers, body: '{}', signal })
  const time = Number(await answer.text())
  if (answer.ok && time) knownTime.hearAnswer(time, askedAt)
  return answer
}

async function ask(): Promise<Line> {
  const question = new AbortController()
  const limit = setTimeout(() => question.abort(), patience)
  const { answer: firstAnswer, sendAgain } = sendSeveral(() =>
    askTime(getStoredSession()?.access_token ?? BACKEND_ANON_KEY, question.signal),
  )
  const asking = setInterval(sendAgain, Math.max(ASKS_AGAIN_MS, lastAnswerTime))
  try {
    const answer = await firstAnswer
    // A session that ran out while the device slept is renewed elsewhere.
    if (answer.status === 401) await askTime(BACKEND_ANON_KEY, question.signal)
    return isFromBackend(answer, TIME) ? 'there' : 'away'
  } catch {
    return 'dead'
  } finally {
    clearInterval(asking)
    clearTimeout(limit)
    question.abort()
  }
}

function settle(next: Line) {
  clearTimeout(lookingAgain)
  if (next === 'there') silence = startStopwatch()
  else lookingAgain = setTimeout(look, patience)
  if (next === line) return
  line = next
  for (const listener of listeners) listener(isOnline())
}

async function askAndTell() {
  const waited = startStopwatch()
  const silenceBefore = silence
  const next = await ask()
  if (next !== 'dead') lastAnswerTime = waited()
  const isSlow = waited() >= patience
  const wish = next === 'there' ? 3 * waited() : isSlow ? 1.5 * patience : patience
  patience = Math.min(Math.max(wish, PATIENCE_MS), LONGEST_PATIENCE_MS)
  // Somebody else may have had an answer meanwhile.
  settle(silence === silenceBefore ? next : 'there')
}

/** Asks the backend whether it is there: after any sign that it has gone, or has come back. */
export function look(): Promise<void> {
  looking ??= askAndTell().finally(() => {
    looking = undefined
  })
  return looking
}

/** The same, unless the backend has just answered somebody: a busy one has enough to answer. */
export async function lookUnlessHeard() {
  if (silence() > JUST_MS) await look()
}

/** How long the backend took to say that it is there: on a slow line, or when it is busy, all else takes longer too. */
export const answerTime = () => lastAnswerTime

/** The backend has answered somebody. */
export const noteAnswer = () => settle('there')

function lookAfterSilence() {
  if (!document.hidden && silence() > SILENCE_MS) look()
}

/** For screens on which people rely on what others do: they ask as soon as it is quiet. Call the result to stop. */
export function watchConnection(): () => void {
  const timer = setInterval(lookAfterSilence, SILENCE_MS / 2)
  return () => clearInterval(timer)
}

/** What was asked before the network changed says nothing about it now. */
const lookAnew = () => (looking ?? Promise.resolve()).then(look)

globalThis.addEventListener?.('online', lookAnew)
globalThis.addEventListener?.('offline', lookAnew)
globalThis.document?.addEventListener('visibilitychange', lookAfterSilence)
if (!isOnline()) look()

/** Whether the backend can be reached, as far as is known. Whatever depends on that asks here. */
export function isOnline() {
  return line === 'there'
}

/**
 * Whether anything can be reached at all. Only the answers tell: a phone calls itself online on a Wi-Fi that leads
 * nowhere.
 */
export const hasNetwork = () => line !== 'dead'

/** Tells when the connection is lost, what is known of the reason, and when it is back. Call the result to stop. */
export function onConnection(listener: (isOnline: boolean) => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** Ends once the connection is back. */
export const comeOnline = () =>
  new Promise<void>((online) => {
    const stop = onConnection((isThere) => {
      if (!isThere) return
      stop()
      online()
    })
  })

/** Ends a request to a backend that is away. By its name others know not to repeat it. */
export const unreachable = () => new DOMException('Failed to fetch: the backend is away', 'AbortError')

/** Ends what went out and may have been done. */
export const unanswered = () => new DOMException('Failed to fetch: no answer came', 'AbortError')

/** Work that fails as soon as the connection is lost, instead of waiting until it is back. */
export async function whileOnline<T>(work: () => Promise<T>): Promise<T> {
  if (!isOnline()) await look()
  if (!isOnline()) throw unreachable()
  return new Promise<T>((done, failed) => {
    const stop = onConnection(() => failed(unreachable()))
    work().then(done, failed).finally(stop)
  })
}

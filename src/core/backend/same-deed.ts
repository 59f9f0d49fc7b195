import { deviceNow, startStopwatch } from '../device/clocks.ts'
import { randomId } from '../random-id.ts'
import { hasNoAnswer, isUnreachable } from '../writing/write.ts'

/** Long enough to read that no answer came. Later a colleague may have undone what did arrive, and it is meant anew. */
const SAME_WITHIN_MS = 2 * 60_000
/** The backend knows a key for ten minutes. */
const LASTING_MS = 8 * 60_000

interface Unanswered {
  key: string
  age: () => number
  /** Its place in the order of all that was sent. */
  lostAt: number
  isLasting: boolean
}

/** By all that was sent. */
const unanswered = new Map<string, Unanswered>()
let order = 0
/** The last one that was answered went out then. */
let answeredFrom = 0

/** Of money and pushes: the key, and when it went out. */
type Sent = Record<string, [key: string, at: number]>
const SENT = 'sent'
let sent: Sent | undefined

/** What an earlier page has sent without hearing of it: its form comes back when the page is loaded anew, and may be sent again. */
function readSent(): Sent {
  const earlier: Sent = JSON.parse(globalThis.sessionStorage?.getItem(SENT) ?? '{}')
  for (const [what, [key, at]] of Object.entries(earlier)) {
    const age = () => deviceNow() - at
    if (age() < LASTING_MS) unanswered.set(what, { key, age, lostAt: 0, isLasting: true })
    else delete earlier[what]
  }
  return earlier
}

function keepSent() {
  try {
    globalThis.sessionStorage?.setItem(SENT, JSON.stringify(sent))
  } catch {
    // The storage is full. It goes out all the same, and only a later page won't know it.
  }
}

/** Whoever signs out leaves nothing on the device. */
export function forgetSent() {
  sent = {}
  keepSent()
}

/** What was paid for there is taken back: whoever pays anew means that, though he may never have heard of the first time. */
export function forgetDeedsOf(id: string) {
  sent ??= readSent()
  for (const what of [...unanswered.keys(), ...Object.keys(sent)]) {
    if (!what.includes(id)) continue
    unanswered.delete(what)
    delete sent[what]
  }
  keepSent()
}

/**
 * Gives what is sent a key, by which the backend knows a repetition. Whoever soon sends the same again after no answer came, means
 * the same deed: it goes out under the same key. So it does later, and after others in between, if it is `isLasting`.
 */
export async function asOneDeed<T>(
  what: string,
  send: (key: string, isRepeated: boolean) => Promise<T>,
  isLasting = false,
): Promise<T> {
  sent ??= readSent()
  const known = unanswered.get(what)
  const isRepeated = known !== undefined && known.age() < (isLasting ? LASTING_MS : SAME_WITHIN_MS)
  const { key, age } = isRepeated ? known : { key: randomId(), age: startStopwatch() }
  const sentAt = ++order
  if (isLasting) {
    sent[what] = [key, deviceNow() - age()]
    keepSent()
  }
  try {
    const answer = await send(key, isRepeated)
    answeredFrom = Math.max(answeredFrom, sentAt)
    unanswered.delete(what)
    return answer
  } catch (error) {
    if (hasNoAnswer(error)) unanswered.set(what, { key, age, lostAt: ++order, isLasting })
    else if (!isUnreachable(error)) unanswered.delete(what)
    throw error
  } finally {
    if (isLasting && !unanswered.has(what)) {
      delete sent[what]
      keepSent()
    }
  }
}

/**
 * Somebody has done something. What got no answer before that is another deed from now on: who restores what he had archived, and
 * archives it again, means that anew.
 */
export function forgetEarlierDeeds() {
  for (const [what, { lostAt, isLasting }] of unanswered)
    if (!isLasting && lostAt < answeredFrom) unanswered.delete(what)
}

import type { Incoming, Outgoing } from '../http/exchange.ts'
import { nameRequest } from '../rest/repeated-requests.ts'

/** Longer than it takes to read that no answer came, and to press again. */
const KEPT_MS = 150_000
const MOST_KEPT = 10_000

type Work = (incoming: Incoming) => Promise<Outgoing>

interface Press {
  answer: Promise<Outgoing>
  at: number
  /** Whether each who has sent it has gone. */
  gone: (() => boolean)[]
}

/**
 * Gives what comes again under one name the first answer: nobody gets two letters, or reads of a link that he has used himself. Kept
 * in memory, so that a restart judges anew, as it does what was refused.
 */
export function createPresses() {
  const presses = new Map<string, Press>()
  return (incoming: Incoming, press: unknown, work: Work): Promise<Outgoing> => {
    const name = nameRequest(incoming, press)
    if (!name) return work(incoming)
    const known = presses.get(name)
    if (known) {
      known.gone.push(incoming.isGone)
      return known.answer
    }
    const now = performance.now()
    // The oldest come first.
    for (const [key, { at }] of presses) {
      if (now - at < KEPT_MS && presses.size < MOST_KEPT) break
      presses.delete(key)
    }
    const gone = [incoming.isGone]
    const answer = work({ ...incoming, isGone: () => gone.every((isGone) => isGone()) })
    presses.set(name, { answer, at: now, gone })
    answer.catch(() => presses.delete(name))
    return answer
  }
}

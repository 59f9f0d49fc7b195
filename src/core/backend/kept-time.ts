import type { Clocks } from '../device/clocks.ts'

/** The device's clock has moved so far against the steady one: it was set, or the device has slept. */
const JUMP_MS = 1000
/** A time that proves wrong by more was never the backend's. */
const WRONG_MS = 2000
/** Less than this changes nothing that anybody sees. */
const SEEN_MS = 500
/** By no more than this share of the time that passes do two clocks drift apart. */
const DRIFT = 1 / 5000

/** How far the device's clock is ahead of the steady one. It changes by jumps only. */
const gapOf = ({ steady, device }: Clocks) => device - steady

interface Knowledge {
  /** Where it comes from: an earlier page, the date of some answer, or the backend's answer to what time it is. */
  source: 'guess' | 'date' | 'answer'
  /** How far the backend's time is ahead of the steady clock, and by how much that may be wrong. */
  ahead: number
  error: number
}

/**
 * Keeps the backend's time between its answers, by a clock that nobody can set. `offset` is how far the device's own
 * clock was behind the backend's when that was last known.
 */
export function createKeptTime(readClocks: () => Clocks, offset = 0) {
  let gap = gapOf(readClocks())
  let known: Knowledge = { source: 'guess', ahead: gap + offset, error: Number.POSITIVE_INFINITY }
  let learnedAt = 0
  let corrections = 0
  let guessWasWrongBy = 0
  const watchers = new Set<() => void>()

  const jump = () => gapOf(readClocks()) - gap
  const isInDoubt = () => Math.abs(jump()) > JUMP_MS

  /** Whether the time has only passed while the steady clock stood still. */
  const hasSlept = (change: number) =>
    isInDoubt() && change > 0 && (known.source !== 'guess' || Math.abs(change - jump()) <= WRONG_MS)

  function learn(next: Knowledge) {
    const change = next.ahead - known.ahead
    const isNews = Math.abs(change) > SEEN_MS || known.source !== next.source
    const isWrong = Math.abs(change) > WRONG_MS && !hasSlept(change)
    if (isWrong) corrections++
    if (known.source === 'guess') guessWasWrongBy = isWrong ? change : 0
    known = next
    gap += jump()
    learnedAt = readClocks().steady
    if (isNews) for (const tell of watchers) tell()
  }

  /** What was on its way while the device slept or its clock was set tells nothing. */
  const isBroken = (asked: Clocks) => Math.abs(gapOf(readClocks()) - gapOf(asked)) > JUMP_MS

  return {
    now: () => Math.round(readClocks().steady + known.ahead),
    /** The device has slept or its clock was set, and only the backend can tell which. */
    isInDoubt,
    isKnown: () => known.source !== 'guess',
    isExactTo: (ms: number) => known.source === 'answer' && known.error <= ms,
    /** How far the device's own clock is behind, for the next page. */
    offset: () => Math.round(known.ahead - gap),
    /** How often the time has proved wrong. Whoever has kept moments of it begins anew. */
    corrections: () => corrections,
    /** How much later it really was while this page could only guess, in milliseconds. */
    guessWasWrongBy: () => guessWasWrongBy,

    /** The backend has said what time it is. The quickest answer tells it best, until it is old. */
    hearAnswer(backendTime: number, asked: Clocks) {
      if (isBroken(asked)) return
      const { steady } = readClocks()
      const ahead = backendTime - (asked.steady + steady) / 2
      const error = (steady - asked.steady) / 2
      const errorNow = known.error + (steady - learnedAt) * DRIFT
      const agrees = Math.abs(ahead - known.ahead) <= error + errorNow
      if (isInDoubt() || !agrees || error <= errorNow) learn({ source: 'answer', ahead, error })
    },

    /**
     * Any answer names the second in which it was made. It is that late at least, and later if a cache has given it: the
     * latest time counts.
     */
    hearDate(date: number, asked: Clocks) {
      if (known.source === 'answer' || isBroken(asked)) return
      const ahead = date - readClocks().steady
      if (known.source === 'guess' || isInDoubt() || ahead > known.ahead)
        learn({ source: 'date', ahead, error: JUMP_MS })
    },

    /** Nobody can be asked: a device whose clock has gone ahead has probably slept. */
    takeForSleep() {
      const slept = Math.max(0, jump())
      learn({ source: 'guess', ahead: known.ahead + slept, error: Number.POSITIVE_INFINITY })
    },

    /** Tells whenever the time is known better. Call the result to stop. */
    watch(watcher: () => void) {
      watchers.add(watcher)
      return () => {
        watchers.delete(watcher)
      }
    },
  }
}

const DAY_MS = 24 * 3_600_000

interface Day {
  ends: number
  /** How many have had their turn, and how many wait for it. */
  count: number
  waiting: number
  /** When the next may come. */
  next: number
  last: Promise<void>
}

/**
 * For what anybody can do without end, such as making an account: those of one line come one after the other, further apart by
 * `growthMs` for each that there was on that day. False, and at once, for whoever would wait longer than `longestMs`; he makes
 * nobody wait, nor does whoever has gone before it was his turn.
 */
export function createTurns(growthMs: number, longestMs: number) {
  const lines = new Map<string, Day>()
  return async (line: string, isGone = () => false): Promise<boolean> => {
    const now = performance.now()
    // The oldest come first.
    for (const [name, { ends }] of lines) {
      if (ends > now) break
      lines.delete(name)
    }
    const day = lines.get(line) ?? {
      ends: now + DAY_MS,
      count: 0,
      waiting: 0,
      next: now,
      last: Promise.resolve(),
    }
    lines.set(line, day)
    const toCome = day.waiting * (day.count + day.waiting / 2) * growthMs
    if (Math.max(0, day.next - now) + toCome > longestMs) return false
    day.waiting++
    day.last = day.last.then(async () => {
      const rest = day.next - performance.now()
      if (rest > 0 && !isGone()) await new Promise((done) => setTimeout(done, rest))
      day.waiting--
      if (!isGone()) day.next = performance.now() + ++day.count * growthMs
    })
    await day.last
    return !isGone()
  }
}

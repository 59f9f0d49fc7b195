const DAY_MS = 24 * 3_600_000
const LONGEST_MS = 5000

/**
 * For what anybody can do without end and nobody may be refused, such as making an account: those of one line come one after the
 * other, further apart by `growthMs` for each that there was on that day. Tells in how many milliseconds it is the asker's turn.
 */
export function createTurns(growthMs: number) {
  const lines = new Map<string, { count: number; ends: number; next: number }>()
  return (line: string): number => {
    const now = performance.now()
    // The oldest come first.
    for (const [name, { ends }] of lines) {
      if (ends > now) break
      lines.delete(name)
    }
    const day = lines.get(line) ?? { count: 0, ends: now + DAY_MS, next: now }
    lines.set(line, day)
    day.next = Math.min(now + LONGEST_MS, Math.max(now, day.next) + day.count++ * growthMs)
    return day.next - now
  }
}

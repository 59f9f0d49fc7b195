import { setTimeout } from 'node:timers/promises'

const DAY_MS = 24 * 3_600_000
/** By so much each waits longer than the one before. Five hundred who come at once notice nothing; a script makes thousands, not millions. */
const GROWTH_MS = 0.05
const LONGEST_MS = 10_000

/**
 * For what anybody can do without end and nobody may be refused, such as making an account: those of one line come one after the
 * other, and the longer apart the more there were on that day.
 */
export function createTurns() {
  const lines = new Map<string, { count: number; ends: number; next: number }>()
  return async (line: string) => {
    const now = Date.now()
    if (lines.size > 10_000) for (const [name, { ends }] of lines) if (ends < now) lines.delete(name)
    const known = lines.get(line)
    const day = known && known.ends > now ? known : { count: 0, ends: now + DAY_MS, next: now }
    lines.set(line, day)
    day.next = Math.min(now + LONGEST_MS, Math.max(now, day.next) + day.count++ * GROWTH_MS)
    await setTimeout(day.next - now)
  }
}

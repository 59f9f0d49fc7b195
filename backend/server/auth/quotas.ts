import { refusal } from './refusals.ts'

/** How often each thing may happen within the period, by what it concerns: an address, an account, both. */
type Limits = Record<string, number>

/** Whoever names so many addresses may as well have waited until they are forgotten. */
const MOST_KEPT = 200_000

/** Kept in memory: a restart forgives everybody, and nobody can cause one. */
export function createQuotas(minutes = 10) {
  const periods = new Map<string, { count: number; ends: number }>()

  function spend(quotas: Limits, name: Parameters<typeof refusal>[0] = 'over_request_rate_limit') {
    const now = performance.now()
    // The oldest come first.
    for (const [key, { ends }] of periods) {
      if (ends > now && periods.size < MOST_KEPT) break
      periods.delete(key)
    }
    // What is refused counts for nobody, and takes no room here.
    if (Object.entries(quotas).some(([key, most]) => isBegun(key, most))) throw refusal(name)
    for (const key of Object.keys(quotas)) {
      const period = periods.get(key)
      if (period) period.count++
      else periods.set(key, { count: 1, ends: now + minutes * 60_000 })
    }
  }

  /** Only failures use a quota up. They count from the start, so guesses sent all at once count too. */
  async function guess<T>(quotas: Limits, attempt: () => Promise<T>): Promise<T> {
    spend(quotas)
    const result = await attempt()
    forgive(Object.keys(quotas))
    return result
  }

  function forgive(keys: string[]) {
    for (const key of keys) {
      const period = periods.get(key)
      if (period) period.count--
    }
  }

  /** Gives back what came to nothing, though only as often as it may happen: failures are no way to try without end. */
  function giveBack(quotas: Limits) {
    const unused = Object.entries(quotas).filter(([key, most]) => !isBegun(`unused ${key}`, most))
    spend(Object.fromEntries(unused.map(([key, most]) => [`unused ${key}`, most])))
    forgive(unused.map(([key]) => key))
  }

  /** Whether something has happened so often within its period. */
  function isBegun(key: string, times: number): boolean {
    const period = periods.get(key)
    return period !== undefined && period.ends > performance.now() && period.count >= times
  }

  return { spend, guess, giveBack, isBegun }
}

export type Quotas = ReturnType<typeof createQuotas>

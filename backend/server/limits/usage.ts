const PERIOD_MS = 60_000

/** How much time each has used lately, that is within the last one or two minutes. */
export function createUsage() {
  let begun = performance.now()
  let before = new Map<string, number>()
  let now = new Map<string, number>()

  function turnOver() {
    const periods = Math.floor((performance.now() - begun) / PERIOD_MS)
    if (!periods) return
    before = periods > 1 ? new Map() : now
    now = new Map()
    begun += periods * PERIOD_MS
  }
  return {
    add(name: string, ms: number) {
      turnOver()
      now.set(name, (now.get(name) ?? 0) + ms)
    },
    of: (name: string) => (before.get(name) ?? 0) + (now.get(name) ?? 0),
  }
}

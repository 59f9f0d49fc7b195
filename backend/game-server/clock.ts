/** Time as the tables see it, so that a test can let an evening pass in a second. */
export interface Clock {
  now(): number
  /** The result calls it off. */
  after(ms: number, work: () => void): () => void
}

/** The machine's clock, on which everything may come so many times sooner. */
export function machineClock(speed = 1): Clock {
  const start = Date.now()
  return {
    now: () => start + (Date.now() - start) * speed,
    after(ms, work) {
      const timer = setTimeout(work, ms / speed)
      return () => clearTimeout(timer)
    },
  }
}

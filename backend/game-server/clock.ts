/** Time as the tables see it, so that a test can let an evening pass in a second. */
export interface Clock {
  now(): number
  /** The result calls it off. */
  after(ms: number, work: () => void): () => void
}

/** The machine's clock. With a speed of 10 everything comes ten times sooner. */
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

/** One question to the backend for its time; all three in milliseconds. */
export interface TimeSample {
  /** By the device's clock. */
  askedAt: number
  answeredAt: number
  /** By the backend's clock. */
  backendTime: number
}

/** How long the question was on its way there and back; negative when the device's clock was set meanwhile. */
export const tripOf = ({ askedAt, answeredAt }: TimeSample) => answeredAt - askedAt

/**
 * How far the backend's clock is ahead of the device's. The quickest answer tells it best: its error is at
 * most half the way there and back. Null when the device's clock was set in the midst of every question.
 */
export function measureOffset(samples: readonly TimeSample[]): number | null {
  const [best] = samples.filter((sample) => tripOf(sample) >= 0).toSorted((a, b) => tripOf(a) - tripOf(b))
  return best ? Math.round(best.backendTime - (best.askedAt + best.answeredAt) / 2) : null
}

/** So far the page is pulled, in pixels, before letting go refreshes it. */
export const PULL_REFRESH_THRESHOLD = 72

const FURTHEST = 100

/**
 * How far a finger that has moved by so much pulls the page along: half its way. Null when it was meant for something
 * else, such as slides that are turned sideways.
 */
export function followPull(across: number, down: number, isPulling: boolean): number | null {
  if (!isPulling && Math.abs(across) > Math.abs(down)) return null
  return Math.min(Math.max(0, down / 2), FURTHEST)
}

/** Chance that goes the same way again: whatever a seed has shown can be looked at once more. */
export interface Chance {
  /** From 0 to below 1. */
  next(): number
  /** True in so many of a hundred cases. */
  is(percent: number): boolean
  below(limit: number): number
  of<T>(list: readonly T[]): T | undefined
  some<T>(list: readonly T[], most: number): T[]
}

export function createChance(seed: number): Chance {
  let state = seed >>> 0
  const next = () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const below = (limit: number) => Math.floor(next() * limit)
  const of = <T>(list: readonly T[]) => list[below(list.length)]
  return {
    next,
    below,
    of,
    is: (percent) => next() * 100 < percent,
    some: (list, most) =>
      Array.from({ length: Math.min(list.length, 1 + below(most)) }, () => of(list)).flatMap((one) =>
        one === undefined ? [] : [one],
      ),
  }
}

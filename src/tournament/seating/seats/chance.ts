/** A number from 0 up to 1, as `Math.random` gives it; tests pass a source that repeats. */
export type Random = () => number

export const drawUpTo = (count: number, random: Random) => Math.floor(random() * count)

export function shuffled<T>(list: readonly T[], random: Random): T[] {
  const result = [...list]
  for (let last = result.length - 1; last > 0; last--) {
    const other = drawUpTo(last + 1, random)
    ;[result[last], result[other]] = [result[other] as T, result[last] as T]
  }
  return result
}

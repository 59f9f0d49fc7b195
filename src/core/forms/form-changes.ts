export type Values = Record<string, unknown>

const isSame = (one: unknown, other: unknown) =>
  one === other || JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/** The fields whose values differ, as `next` has them: just these are saved. */
export const changedFields = <V extends Values>(before: V, next: V): Partial<V> =>
  Object.fromEntries(
    Object.entries(next).filter(([name, value]) => !isSame(before[name], value)),
  ) as Partial<V>

/** Texts are stored without the spaces around them. */
const tidy = (value: unknown) => (typeof value === 'string' ? value.trim() : value)

interface Merged<V> {
  values: V
  /** What the values are now compared with. */
  base: V
  /** Fields that were changed here and by somebody else, to something different. */
  disputed: (keyof V & string)[]
}

/**
 * A list in which some rows were changed here and others by somebody else, all in their places. Undefined where it was the same row,
 * or there are more or fewer of them now.
 */
function mergeRows(base: unknown, typed: unknown, now: unknown) {
  if (!Array.isArray(base) || !Array.isArray(typed) || !Array.isArray(now)) return undefined
  if (base.length !== now.length || typed.length !== now.length) return undefined
  const isFree = (row: unknown, at: number) => isSame(row, base[at]) || isSame(now[at], base[at])
  return typed.every(isFree) ? typed.map((row, at) => (isSame(row, base[at]) ? now[at] : row)) : undefined
}

/**
 * Somebody else has saved the record while it is being edited here: `was` and `now` are the stored record before
 * and after. Fields that nobody has touched here follow, the others stay as they were typed.
 */
export function mergeStored<V extends Values>(base: V, values: V, was: V, now: V): Merged<V> {
  const merged: Merged<V> = { values: { ...values }, base: { ...base }, disputed: [] }
  for (const name of Object.keys(changedFields(was, now)) as (keyof V & string)[]) {
    const rows = mergeRows(base[name], values[name], now[name])
    if (rows) merged.values[name] = rows as V[typeof name]
    else if (isSame(base[name], values[name])) merged.values[name] = now[name]
    // Somebody's own earlier save comes back while he types on.
    else if (!isSame(values[name], now[name]) && !isSame(tidy(base[name]), tidy(now[name])))
      merged.disputed.push(name)
    merged.base[name] = now[name]
  }
  return merged
}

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
 * Somebody else has saved the record while it is being edited here: `was` and `now` are the stored record before
 * and after. Fields that nobody has touched here follow, the others stay as they were typed.
 */
export function mergeStored<V extends Values>(base: V, values: V, was: V, now: V): Merged<V> {
  const merged: Merged<V> = { values: { ...values }, base: { ...base }, disputed: [] }
  for (const name of Object.keys(changedFields(was, now)) as (keyof V & string)[]) {
    if (isSame(base[name], values[name])) merged.values[name] = now[name]
    // Somebody's own earlier save comes back while he types on.
    else if (!isSame(values[name], now[name]) && !isSame(tidy(base[name]), tidy(now[name])))
      merged.disputed.push(name)
    merged.base[name] = now[name]
  }
  return merged
}

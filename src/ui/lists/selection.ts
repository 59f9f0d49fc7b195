import type { Dispatch, SetStateAction } from 'react'

/** The ticked rows by their ids, as `useState<ReadonlySet<string>>(new Set())` gives them. */
export type Selection = readonly [ReadonlySet<string>, Dispatch<SetStateAction<ReadonlySet<string>>>]

/** Ticks or clears these; others keep their ticks. */
export function tickAll(before: ReadonlySet<string>, rows: readonly { id: string }[], isTicked: boolean) {
  const after = new Set(before)
  for (const { id } of rows) {
    if (isTicked) after.add(id)
    else after.delete(id)
  }
  return after
}

/** Ticks a row or, when it is ticked, clears it. */
export function tickOther(before: ReadonlySet<string>, id: string) {
  const after = new Set(before)
  if (!after.delete(id)) after.add(id)
  return after
}

import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'

/** Two may go one after the other: the list must not move while somebody looks for the second. */
export const LINGER_MS = 2500
/** A tap that comes sooner was meant for what stood there before. */
const REACTION_MS = 350

interface Left<T> {
  row: T
  index: number
}

/**
 * A list whose buttons act at once must not move under the finger: rows that leave keep their place for a while, and
 * when rows have moved nothing in the list can be pressed for a moment. Gives the rows to show, the ids of those that
 * have left, and what to give the element around the list as its `ref`. Who is missing only because something else is
 * looked for has not left: `isGone` tells. Without an end to `lingerMs` they keep their place for as long as the list is shown.
 */
export function useLingering<T extends { id: string }>(
  rows: readonly T[],
  isGone: (row: T) => boolean = () => true,
  lingerMs = LINGER_MS,
): [shown: T[], left: ReadonlySet<string>, list: RefObject<HTMLDivElement | null>] {
  const [before, setBefore] = useState(rows)
  const [left, setLeft] = useState<Left<T>[]>([])
  if (rows !== before) {
    const present = new Set(rows.map((row) => row.id))
    const leaving = before.map((row, index) => ({ row, index }))
    setBefore(rows)
    // The last to leave come first: each went from a list in which the earlier ones were missing.
    setLeft([...leaving, ...left].filter(({ row }) => !present.has(row.id) && isGone(row)))
  }

  const gone = left.map(({ row }) => row.id).join()
  useEffect(() => {
    if (!gone || lingerMs === Number.POSITIVE_INFINITY) return
    const timer = setTimeout(() => setLeft([]), lingerMs)
    return () => clearTimeout(timer)
  }, [gone, lingerMs])

  const [shown, ids, order] = useMemo(() => {
    const shown = [...rows]
    for (const { row, index } of left) shown.splice(index, 0, row)
    return [shown, new Set(left.map(({ row }) => row.id)), shown.map(({ id }) => id).join()]
  }, [rows, left])
  return [shown, ids, useStillness(order)]
}

/** Nothing can be pressed for a moment in the element with this `ref` once the order in it has changed. */
export function useStillness(order: string) {
  const list = useRef<HTMLDivElement>(null)
  const before = useRef(order)
  useLayoutEffect(() => {
    // Who comes or goes at the end moves nobody.
    const hasMoved = !order.startsWith(before.current) && !before.current.startsWith(order)
    before.current = order
    const element = list.current
    if (!hasMoved || !element) return
    const allow = () => {
      element.style.pointerEvents = ''
    }
    element.style.pointerEvents = 'none'
    const timer = setTimeout(allow, REACTION_MS)
    return () => {
      clearTimeout(timer)
      allow()
    }
  }, [order])
  return list
}

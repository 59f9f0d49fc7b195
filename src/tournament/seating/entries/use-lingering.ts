import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'

/** Two may go out in one hand: the list must not move while the director looks for the second. */
const LINGER_MS = 2500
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
  rows: T[],
  isGone: (row: T) => boolean = () => true,
  lingerMs = LINGER_MS,
): [shown: T[], left: Set<string>, list: RefObject<HTMLDivElement | null>] {
  const [before, setBefore] = useState(rows)
  const [left, setLeft] = useState<Left<T>[]>([])
  if (rows !== before) {
    const present = new Set(rows.map((row) => row.id))
    const leaving = before.map((row, index) => ({ row, index }))
    setBefore(rows)
    // The last to leave come first: each went from a list in which the earlier ones were missing.
    setLeft([...leaving, ...left].filter(({ row }) => !present.has(row.id) && isGone(row)))
  }

  useEffect(() => {
    if (!left.length || lingerMs === Number.POSITIVE_INFINITY) return
    const timer = setTimeout(() => setLeft([]), lingerMs)
    return () => clearTimeout(timer)
  }, [left, lingerMs])

  const shown = [...rows]
  for (const { row, index } of left) shown.splice(index, 0, row)
  return [shown, new Set(left.map(({ row }) => row.id)), useStillness(shown.map(({ id }) => id).join())]
}

function useStillness(order: string) {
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

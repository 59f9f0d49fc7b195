import { useEffect, useState } from 'react'

const LINGER_MS = 700

interface Left<T> {
  row: T
  index: number
}

/**
 * A list in which rows that leave keep their place for a moment: the next one must not slide under a finger
 * that taps twice. Gives the rows to show, and the ids of those that have left.
 */
export function useLingering<T extends { id: string }>(rows: T[]): [shown: T[], left: Set<string>] {
  const [before, setBefore] = useState(rows)
  const [left, setLeft] = useState<Left<T>[]>([])
  if (rows !== before) {
    const present = new Set(rows.map((row) => row.id))
    const leaving = before.map((row, index) => ({ row, index })).filter(({ row }) => !present.has(row.id))
    setBefore(rows)
    // The last to leave come first: each went from a list in which the earlier ones were missing.
    setLeft([...leaving, ...left.filter(({ row }) => !present.has(row.id))])
  }

  useEffect(() => {
    if (!left.length) return
    const timer = setTimeout(() => setLeft([]), LINGER_MS)
    return () => clearTimeout(timer)
  }, [left])

  const shown = [...rows]
  for (const { row, index } of left) shown.splice(index, 0, row)
  return [shown, new Set(left.map(({ row }) => row.id))]
}

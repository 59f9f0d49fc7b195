import { useMemo, useState } from 'react'

/**
 * Rows in the order that they had when the list was opened, or opened on another `subject`: what is done to them
 * there must not move them. Who comes later stands last, and who comes back stands where he stood.
 */
export function useKeptOrder<T extends { id: string }>(
  rows: T[],
  sort: (rows: T[]) => T[],
  subject?: unknown,
): T[] {
  const rank = () => ({ subject, ranks: new Map(sort(rows).map(({ id }, index) => [id, index])) })
  const [kept, setKept] = useState(rank)
  if (kept.subject !== subject) setKept(rank())
  return useMemo(() => {
    const rankOf = ({ id }: T) => kept.ranks.get(id) ?? kept.ranks.size
    return rows.toSorted((a, b) => rankOf(a) - rankOf(b))
  }, [rows, kept])
}

import type { ReactNode } from 'react'
import { RowList } from './RowList.tsx'
import { useStayingPut } from './use-staying-put.ts'

interface StillRowListProps<T> {
  rows: readonly T[]
  /** What was asked for, such as a search: other rows come at once. */
  answerTo?: string
  /** `hasLeft` goes to its `Row`. */
  children: (row: T, hasLeft: boolean) => ReactNode
}

/** A `RowList` in which nothing moves under the finger because an earlier press was answered. */
export function StillRowList<T extends { id: string }>({ rows, answerTo, children }: StillRowListProps<T>) {
  const [shown, left, list] = useStayingPut(rows, answerTo)
  return (
    <RowList ref={list} rows={shown}>
      {(row) => children(row, left.has(row.id))}
    </RowList>
  )
}

import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { Unread } from './Unread.tsx'

interface QueryStateProps<T> {
  query: UseQueryResult<T>
  /** Shown instead of `children` when the data holds nothing. */
  empty?: ReactNode
  isEmpty?: (data: T) => boolean
  failed?: string
  /** What stands there until then: `<WaitingRows />` for a list, so that the page does not jump. */
  waiting?: ReactNode
  children: (data: T) => ReactNode
}

const holdsNothing = (data: unknown) => Array.isArray(data) && !data.length

/** Waiting, without connection, failed, empty or the data: data once read stays on screen while it is read again. */
export function QueryState<T>({
  query,
  empty,
  isEmpty = holdsNothing,
  failed,
  waiting,
  children,
}: QueryStateProps<T>) {
  if (query.data === undefined) return <Unread query={query} failed={failed} waiting={waiting} />
  return empty && isEmpty(query.data) ? empty : children(query.data)
}

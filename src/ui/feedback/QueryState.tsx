import type { ReactNode } from 'react'
import { type Reading, Unread } from './Unread.tsx'

type Read<T> = Exclude<T, undefined>

interface QueryStateProps<T> {
  query: Reading & { data: T }
  /** Shown instead of `children` when the data holds nothing. */
  empty?: ReactNode
  isEmpty?: (data: Read<T>) => boolean
  failed?: string
  /** What stands there until then: `<WaitingRows />` for a list, so that the page does not jump. */
  waiting?: ReactNode
  children: (data: Read<T>) => ReactNode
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
  const data = query.data as Read<T>
  return empty && isEmpty(data) ? empty : children(data)
}

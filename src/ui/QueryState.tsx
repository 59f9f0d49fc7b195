import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { FailedState, WaitingState } from './States.tsx'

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

/** Waiting, failed, empty or the data: data once read stays on screen while it is read again. */
export function QueryState<T>({
  query,
  empty,
  isEmpty = holdsNothing,
  failed,
  waiting = <WaitingState />,
  children,
}: QueryStateProps<T>) {
  if (query.data === undefined)
    return query.isError ? <FailedState title={failed} onRetry={() => query.refetch()} /> : waiting
  return empty && isEmpty(query.data) ? empty : children(query.data)
}

import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { FailedState, WaitingState } from './States.tsx'

interface QueryStateProps<T> {
  query: UseQueryResult<T>
  /** Shown instead of `children` when the data holds nothing. */
  empty?: ReactNode
  isEmpty?: (data: T) => boolean
  failed?: string
  waiting?: string
  children: (data: T) => ReactNode
}

const holdsNothing = (data: unknown) => Array.isArray(data) && !data.length

/** Waiting, failed, empty or the data: data once read stays on screen while it is read again. */
export function QueryState<T>({
  query,
  empty,
  isEmpty = holdsNothing,
  failed,
  waiting,
  children,
}: QueryStateProps<T>) {
  if (query.data === undefined)
    return query.isError ? (
      <FailedState title={failed} onRetry={() => query.refetch()} />
    ) : (
      <WaitingState text={waiting} />
    )
  return empty && isEmpty(query.data) ? empty : children(query.data)
}

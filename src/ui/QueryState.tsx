import { useDebouncedValue } from '@mantine/hooks'
import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { AwayState, FailedState, WaitingState } from './States.tsx'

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

/** Time to find on the device what was read there before. */
const LOOKING_UP_MS = 1000

const holdsNothing = (data: unknown) => Array.isArray(data) && !data.length

/** Waiting, without connection, failed, empty or the data: data once read stays on screen while it is read again. */
export function QueryState<T>({
  query,
  empty,
  isEmpty = holdsNothing,
  failed,
  waiting = <WaitingState />,
  children,
}: QueryStateProps<T>) {
  const [isAway] = useDebouncedValue(query.isPaused, LOOKING_UP_MS)
  if (query.data === undefined) {
    if (query.isError) return <FailedState title={failed} onRetry={() => query.refetch()} />
    return query.isPaused && isAway ? <AwayState /> : waiting
  }
  return empty && isEmpty(query.data) ? empty : children(query.data)
}

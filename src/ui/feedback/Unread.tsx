import { type ReactNode, useEffect, useState } from 'react'
import { AwayState, FailedState, WaitingState } from './States.tsx'

/** Time to find on the device what was read there before. */
const LOOKING_UP_MS = 1000

/** What a query says of itself while it has no data. */
export interface Reading {
  isError: boolean
  /** It waits for the connection. */
  isPaused?: boolean
  refetch: () => unknown
}

interface UnreadProps {
  query?: Reading
  failed?: string
  /** What stands there until then: `<WaitingRows />` for a list, so that the page does not jump. */
  waiting?: ReactNode
  /** Centred on the whole screen. */
  full?: boolean
}

/** In the place of data that aren't there: they could not be read, wait for the connection, or are on their way. */
export function Unread({ query, failed, waiting = <WaitingState />, full }: UnreadProps) {
  const isPaused = query?.isPaused ?? false
  const [isAway, setIsAway] = useState(false)

  useEffect(() => {
    if (!isPaused) return setIsAway(false)
    const timer = setTimeout(() => setIsAway(true), LOOKING_UP_MS)
    return () => clearTimeout(timer)
  }, [isPaused])

  if (query?.isError) return <FailedState title={failed} onRetry={() => query.refetch()} full={full} />
  return isAway ? <AwayState full={full} /> : waiting
}

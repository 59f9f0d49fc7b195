import type { QueryKey } from '@tanstack/react-query'
import { getStoredSession } from '../backend/stored-session.ts'
import { liveReadingOf } from './live-reading.ts'
import { mayRetry, queries } from './query-client.ts'

/**
 * Asks for what the address already says that its screen will show, while the screen's code is on its way. The screen
 * asks by the same key, and finds the answer or waits for it; what changes meanwhile is read after it.
 */
export function askAhead<T>(queryKey: QueryKey, queryFn: () => Promise<T>) {
  if (queries.getQueryState(queryKey)) return
  const accountId = getStoredSession()?.user.id
  queries.prefetchQuery({
    queryKey,
    // Whoever proves to be signed out would go on as a visitor, and what visitors see stay for the next account.
    retry: (failures, error) => getStoredSession()?.user.id === accountId && mayRetry(failures, error),
    queryFn: ({ signal }) => liveReadingOf(queryKey).read(signal, undefined, queryFn),
  })
}

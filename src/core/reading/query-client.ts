import { onlineManager, QueryClient, type QueryKey } from '@tanstack/react-query'
import { isOnline, onConnection } from '../backend/connection.ts'
import { isRefusal } from '../writing/write.ts'

const MOST_RETRIES = 2

export const queries = new QueryClient({
  defaultOptions: {
    queries: {
      // Without a connection a reading waits until it is back.
      retry: (failures, error) => !isOnline() || (failures < MOST_RETRIES && !isRefusal(error)),
      retryDelay: 1000,
    },
  },
})
onlineManager.setOnline(isOnline())
onlineManager.setEventListener(onConnection)

/**
 * Asks for what the address already says that its screen will show, while the screen's code is on its way. The screen
 * asks by the same key, and finds the answer or waits for it.
 */
export function askAhead<T>(queryKey: QueryKey, queryFn: () => Promise<T>) {
  if (!queries.getQueryState(queryKey)) queries.prefetchQuery({ queryKey, queryFn })
}

/*
 * Creates the query client whose retries and pauses follow the app's own view of the connection.
 */
import { MutationCache, onlineManager, QueryClient } from '@tanstack/react-query'
import { isOnline, onConnection } from '../backend/connection.ts'
import { forgetEarlierDeeds } from '../backend/same-deed.ts'
import { isRefusal } from '../writing/write.ts'

/**
 * Failures are counted from 0, so online there are three attempts at most.
 */
const MOST_RETRIES = 2

/** Without a connection a reading waits until it is back. */
export const mayRetry = (failures: number, error: Error) =>
  !isOnline() || (failures < MOST_RETRIES && !isRefusal(error))

export const queries = new QueryClient({
  mutationCache: new MutationCache({ onSuccess: forgetEarlierDeeds }),
  defaultOptions: {
    queries: {
      retry: mayRetry,
      retryDelay: 1000,
    },
  },
})
onlineManager.setOnline(isOnline())
// Takes the place of the library's own listening to the browser's online and offline events.
onlineManager.setEventListener(onConnection)

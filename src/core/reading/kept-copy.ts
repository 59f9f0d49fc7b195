import { backendNow } from '../backend/backend-time.ts'
import { isOnline } from '../backend/connection.ts'
import type { Logger } from '../logger.ts'

interface KeptCopy<T> {
  data: T
  /** When it was read from the backend. */
  timestamp: number
}

interface Keeping {
  maxAgeMs: number
  log: Logger
  /** What the log calls the data. */
  title: string
  /** The name that the data has in the stored entry. */
  field?: string
}

/** Data that a page may show at once after a reload, as long as it isn't older than it should be. */
export function keepCopy<T>(key: string, { maxAgeMs, log, title, field = 'data' }: Keeping) {
  return {
    read(): KeptCopy<T> | undefined {
      try {
        const entry = JSON.parse(localStorage.getItem(key) ?? 'null')
        if (!entry) return undefined
        // A clock that was set back would otherwise make an entry last.
        const isFresh = Math.abs(backendNow() - entry.timestamp) < maxAgeMs
        // Without a connection old data is better than none, and the page says that it may be old.
        return isFresh || !isOnline() ? { data: entry[field], timestamp: entry.timestamp } : undefined
      } catch (error) {
        log.warn(`Failed to get cached ${title}:`, error)
      }
    },
    write(data: T) {
      try {
        localStorage.setItem(key, JSON.stringify({ [field]: data, timestamp: backendNow() }))
      } catch (error) {
        log.warn(`Failed to cache ${title}:`, error)
      }
    },
    forget() {
      try {
        localStorage.removeItem(key)
      } catch (error) {
        log.warn('Failed to clear cache:', error)
      }
    },
  }
}

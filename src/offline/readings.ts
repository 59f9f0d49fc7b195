import type { Query, QueryClient } from '@tanstack/react-query'
import { OfflineStore } from './store.ts'

/** Time for several changes to gather. */
const KEEP_AFTER_MS = 2000

/** A backend that takes longer may not answer at all. */
const PATIENCE_MS = 3000

/** A list as long as this is none that a screen shows. */
const LONGEST_JSON = 4_000_000

/** Columns by which people are reached, and secrets. What holds one of them is not for the device. */
const PRIVATE_COLUMNS = new Set(['email', 'phone', 'telegram', 'telegram_username', 'telegram_bot_token'])

class HoldsPrivate extends Error {}

/** As JSON, or null when it must not be kept. */
export function toKeptData(data: unknown): string | null {
  try {
    const text = JSON.stringify(data, (column, value) => {
      if (value && PRIVATE_COLUMNS.has(column)) throw new HoldsPrivate()
      return value
    })
    return text && text.length <= LONGEST_JSON ? text : null
  } catch {
    return null
  }
}

/**
 * Keeps what one person's screens read, and gives it back where the backend can't be reached. Fresh answers always
 * take the place of what was kept. The result ends it.
 */
export function keepReadings(queries: QueryClient, accountId: string): () => void {
  const waiting = new Map<Query, number>()
  const lookedUp = new WeakSet<Query>()

  function keep(query: Query) {
    waiting.delete(query)
    const data = toKeptData(query.state.data)
    if (!data) return
    const read_at = query.state.dataUpdatedAt
    OfflineStore.keepReading({ account_id: accountId, query: query.queryHash, read_at, data })
  }

  async function giveBack(query: Query) {
    const kept = await OfflineStore.getReading(accountId, query.queryHash)
    if (!kept || query.state.data !== undefined) return
    queries.setQueryData(query.queryKey, JSON.parse(kept.data), { updatedAt: kept.read_at })
  }

  function look(query: Query) {
    const { data, fetchStatus } = query.state
    if (data !== undefined || fetchStatus === 'idle' || lookedUp.has(query)) return
    lookedUp.add(query)
    setTimeout(giveBack, fetchStatus === 'paused' ? 0 : PATIENCE_MS, query)
  }
  OfflineStore.forgetOthers(accountId)
  queries.getQueryCache().getAll().forEach(look)
  const stop = queries.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return
    const { query, action } = event
    if (action.type === 'success' && !action.manual)
      waiting.set(query, waiting.get(query) ?? window.setTimeout(keep, KEEP_AFTER_MS, query))
    else look(query)
  })
  return () => {
    stop()
    for (const timer of waiting.values()) clearTimeout(timer)
  }
}

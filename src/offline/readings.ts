import type { Query, QueryClient } from '@tanstack/react-query'
import { OfflineStore } from './store.ts'

/** Time for several changes to gather. */
const KEEP_AFTER_MS = 2000

/** A backend that takes longer may not answer at all. */
const PATIENCE_MS = 3000

/** A list as long as this is none that a screen shows. */
const LONGEST_JSON = 4_000_000

/** Columns by which people are reached, and secrets: they are not for the device. */
const PRIVATE_COLUMNS = new Set(['email', 'phone', 'telegram', 'telegram_username', 'telegram_bot_token'])

/** As JSON, or null when there is nothing to keep. */
export function toKeptData(data: unknown): string | null {
  const text = JSON.stringify(data, (column, value) => (PRIVATE_COLUMNS.has(column) ? null : value))
  return text && text.length <= LONGEST_JSON ? text : null
}

/** Whether somebody answers right now, and the like: a query says so in its `meta`, as an old answer would be wrong. */
const isMomentary = ({ meta }: Query) => Boolean(meta?.isMomentary)

/**
 * Keeps what one person's screens read, and gives it back where the backend can't be reached. Fresh answers always
 * take the place of what was kept. Call the result to stop.
 */
export function keepReadings(queries: QueryClient, accountId: string): () => void {
  const waiting = new Map<Query, number>()
  const lookedUp = new WeakSet<Query>()
  /** Of which time the device's copy is. */
  const keptFrom = new WeakMap<Query, number>()
  const cache = queries.getQueryCache()

  function keep(query: Query) {
    waiting.delete(query)
    const read_at = query.state.dataUpdatedAt
    const data = toKeptData(query.state.data)
    if (!data) return
    keptFrom.set(query, read_at)
    const inUse = new Set(cache.findAll({ type: 'active' }).map(({ queryHash }) => queryHash))
    OfflineStore.keepReading({ account_id: accountId, query: query.queryHash, read_at, data }, inUse)
  }

  /** What is new is kept at once: the connection, or the page, may be gone a moment later. */
  function keepSoon(query: Query) {
    if (waiting.has(query) || isMomentary(query) || keptFrom.get(query) === query.state.dataUpdatedAt) return
    waiting.set(query, window.setTimeout(keep, keptFrom.has(query) ? KEEP_AFTER_MS : 0, query))
  }

  async function giveBack(query: Query) {
    const kept = await OfflineStore.getReading(accountId, query.queryHash)
    if (!kept || query.state.data !== undefined) return
    keptFrom.set(query, kept.read_at)
    queries.setQueryData(query.queryKey, JSON.parse(kept.data), { updatedAt: kept.read_at })
  }

  function look(query: Query) {
    const { data, fetchStatus } = query.state
    if (data !== undefined || fetchStatus === 'idle' || lookedUp.has(query) || isMomentary(query)) return
    lookedUp.add(query)
    setTimeout(giveBack, fetchStatus === 'paused' ? 0 : PATIENCE_MS, query)
  }
  OfflineStore.forgetOthers(accountId)
  for (const query of cache.getAll()) {
    // Most of what the first screen shows was read before this began.
    if (query.state.data === undefined) look(query)
    else keepSoon(query)
  }
  const stop = cache.subscribe((event) => {
    if (event.type !== 'updated') return
    const { query, action } = event
    if (action.type === 'success') keepSoon(query)
    else look(query)
  })
  return () => {
    stop()
    for (const timer of waiting.values()) clearTimeout(timer)
  }
}

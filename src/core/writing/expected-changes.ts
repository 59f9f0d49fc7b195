import { hashKey, type QueryClient, type QueryKey } from '@tanstack/react-query'
import { useSyncExternalStore } from 'react'

/**
 * What a change will make of data that is on screen. The cache keeps what is stored; until that has caught up,
 * screens show the stored data with the expected changes on top.
 */
export interface ExpectedChange {
  queryKey: QueryKey
  /** Applied to data that has the change already, it changes nothing. */
  apply: (data: never) => unknown
  /** The rows it concerns: of a long list only these are read again. */
  ids?: readonly string[]
}

/** Checks that the change fits the data; `data` is what the query gives. */
export const expectChange = <T>(
  queryKey: QueryKey,
  apply: (data: T) => T,
  ids?: readonly string[],
): ExpectedChange => ({ queryKey, apply: apply as ExpectedChange['apply'], ids })

type Apply = ExpectedChange['apply']

const NONE: readonly Apply[] = []
const expected = new Map<string, readonly Apply[]>()
const listeners = new Set<() => void>()

const read = (key: string) => expected.get(key) ?? NONE

function replace(key: string, next: readonly Apply[]) {
  if (next.length) expected.set(key, next)
  else expected.delete(key)
  for (const listener of listeners) listener()
}

const applyAll = <T>(data: T, changes: readonly Apply[]) =>
  changes.reduce<unknown>((before, apply) => apply(before as never), data) as T

/** Shows a change before the backend has answered; the result takes it off again. */
export function showExpected({ queryKey, apply }: ExpectedChange): () => void {
  const key = hashKey(queryKey)
  replace(key, [...read(key), apply])
  return () =>
    replace(
      key,
      read(key).filter((other) => other !== apply),
    )
}

/**
 * Takes an expected change off as soon as its query has been read again: until then what is stored is older
 * than the change.
 */
export function hideOnceRead(queries: QueryClient, { queryKey }: ExpectedChange, hide: () => void) {
  const cache = queries.getQueryCache()
  const query = cache.find({ queryKey, exact: true })
  if (!query) return hide()
  const readings = query.state.dataUpdateCount
  const stop = cache.subscribe((event) => {
    if (event.query !== query) return
    if (event.type !== 'removed' && query.state.dataUpdateCount === readings) return
    stop()
    hide()
  })
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Gives a function that adds what is expected; it stays the same until that changes. */
export function useExpected<T>(queryKey: QueryKey): (data: T) => T {
  const key = hashKey(queryKey)
  const changes = useSyncExternalStore(subscribe, () => read(key))
  let adds = adders.get(changes)
  if (!adds) {
    adds = (data) => applyAll(data, changes)
    adders.set(changes, adds)
  }
  return adds as (data: T) => T
}

const adders = new WeakMap<readonly Apply[], (data: unknown) => unknown>()

/** What screens show of a query by now; undefined before it was read. */
export function readShown<T>(queries: QueryClient, queryKey: QueryKey): T | undefined {
  const data = queries.getQueryData<T>(queryKey)
  return data === undefined ? undefined : applyAll(data, read(hashKey(queryKey)))
}

import { hashKey, type QueryKey, type UseQueryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { useExpected } from '../writing/expected-changes.ts'
import type { NewRows, RowWithId } from './changed-rows.ts'
import type { Subject } from './live-changes.ts'
import { liveReadingOf } from './live-reading.ts'

interface LiveQuery<T>
  extends Pick<
    UseQueryOptions<T>,
    'enabled' | 'staleTime' | 'gcTime' | 'placeholderData' | 'initialData' | 'initialDataUpdatedAt'
  > {
  queryKey: QueryKey
  queryFn: () => Promise<T>
  /** What the screen shows: `tournament:<id>:entries`. Several, where it joins them; none, where it needn't stay current. */
  follows: Subject | readonly Subject[]
  /**
   * For long lists: reads only the rows that changed, so that a change doesn't cost more the longer the list is.
   * `ids` are those that the followed subjects tell of, and the rows' own.
   */
  readRows?: (ids: string[]) => Promise<T>
  /** For a single row of a followed list: whether a change of these rows concerns it. Of too many, no ids are told. */
  concerns?: (ids: string[], shown: T | undefined) => boolean
  /** Where rows that are new to such a list are put. */
  newRows?: NewRows<T extends readonly (infer Row)[] ? Row : never>
  /** Changes that come close together cause one reading. */
  gatherMs?: number
  /** How often to ask while nothing is told live; for screens that can't rely on it. */
  pollMs?: number
}

const GATHER_MS = 300
const POLL_MS = 3000
/** Changes are told live. A screen still reads again now and then, for what no subject covers. */
const STALE_MS = 5 * 60_000

/**
 * Reads from the backend, and reads again when something that it follows has changed. What writes expect is
 * shown on top of it until it is stored.
 */
export function useLiveQuery<T>({
  follows,
  readRows,
  newRows,
  concerns,
  gatherMs = GATHER_MS,
  pollMs = POLL_MS,
  enabled = true,
  staleTime = STALE_MS,
  ...query
}: LiveQuery<T>) {
  const queries = useQueryClient()
  const withExpected = useExpected<T>(query.queryKey)
  const key = hashKey(query.queryKey)
  const subjects = [follows].flat().join(' ')
  const latest = useRef({ queryKey: query.queryKey, concerns, gatherMs, pollMs })
  latest.current = { queryKey: query.queryKey, concerns, gatherMs, pollMs }

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for `queryKey`
  useEffect(() => {
    if (!enabled || !subjects) return
    const { queryKey, gatherMs, pollMs } = latest.current
    return liveReadingOf(queryKey).follow(queries, queryKey, {
      gatherMs,
      pollMs,
      concerns: (ids) => latest.current.concerns?.(ids, queries.getQueryData(queryKey)) ?? true,
      subjects: subjects.split(' ') as Subject[],
    })
  }, [enabled, key, subjects, queries])

  const reading = {
    ...query,
    staleTime,
    queryFn: ({ signal }: { signal: AbortSignal }) =>
      liveReadingOf(query.queryKey).read(
        signal,
        queries.getQueryData<T>(query.queryKey),
        query.queryFn,
        readRows,
        newRows as NewRows<RowWithId>,
      ),
  }
  // The question leaves while the page is drawn, not after it.
  if (enabled && !queries.getQueryState(query.queryKey)) queries.prefetchQuery(reading)
  return useQuery({ ...reading, enabled, select: withExpected })
}

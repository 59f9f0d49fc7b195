import { type QueryKey, type UseQueryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { type Feed, followChanges } from './live-channel.ts'

export interface Following {
  /** The channel's name, with the subject's id in it: screens that share a name share the channel. */
  channel: string
  feeds: Feed[]
  /** Changes that come close together cause one reload. */
  gatherMs?: number
  /** How often to ask while the connection is down; for screens that can't rely on it. */
  pollMs?: number
}

const GATHER_MS = 300
const POLL_MS = 15_000

/** Reads from the backend and reads again whenever one of the followed tables changes. */
export function useLiveQuery<T>(
  options: Pick<
    UseQueryOptions<T>,
    'queryFn' | 'enabled' | 'staleTime' | 'placeholderData' | 'initialData' | 'initialDataUpdatedAt'
  > & {
    queryKey: QueryKey
    follows: Following
  },
) {
  const { follows, enabled = true, ...query } = options
  const queries = useQueryClient()
  const latest = useRef({ key: query.queryKey, follows })
  latest.current = { key: query.queryKey, follows }

  useEffect(() => {
    if (!enabled) return
    const { feeds, gatherMs = GATHER_MS, pollMs = POLL_MS } = latest.current.follows
    let gathering: ReturnType<typeof setTimeout> | undefined
    let polling: ReturnType<typeof setInterval> | undefined
    let wasLost = false
    const reload = () => queries.invalidateQueries({ queryKey: latest.current.key })
    const stop = followChanges(follows.channel, feeds, {
      changed() {
        gathering ??= setTimeout(() => {
          gathering = undefined
          reload()
        }, gatherMs)
      },
      joined() {
        clearInterval(polling)
        polling = undefined
        // Changes may have passed unheard. Data that is still fresh is trusted, but not after a loss.
        queries.invalidateQueries({ queryKey: latest.current.key, ...(!wasLost && { stale: true }) })
      },
      lost() {
        wasLost = true
        polling ??= setInterval(reload, pollMs)
      },
    })
    return () => {
      stop()
      clearTimeout(gathering)
      clearInterval(polling)
    }
  }, [enabled, follows.channel, queries])

  return useQuery({ ...query, enabled })
}

/*
 * Keeps the list of events shown in the live view, fed from two sources: row changes pushed over a
 * channel and the all-ins of each reading. Both go through one reporter, which lives in a ref as
 * long as the subscription does. Events outlast a pause, since they are state of the hook, while
 * the reporter is made anew on resuming.
 */
import { useEffect, useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { followChanges } from '@/core/reading/live-channel.ts'
import { GATHER_MS } from '../../queries.ts'
import { type AllIn, addNews, createReporter, type FeedEvent } from './news.ts'

const feedsSince = (since: number) => [
  { table: 'poker_hands', event: 'INSERT' as const },
  // Hands in play change every second.
  {
    table: 'poker_hands',
    event: 'UPDATE' as const,
    filter: `completed_at=gte.${new Date(since).toISOString()}`,
  },
  { table: 'poker_table_players', event: 'INSERT' as const },
  { table: 'poker_table_players', event: 'DELETE' as const },
  { table: 'online_poker_tournaments', event: 'UPDATE' as const },
]

/** What happens at the tables while somebody looks; `refresh` is called soon after. */
export function useEventFeed(isLive: boolean, allIns: AllIn[] | undefined, refresh: () => void) {
  const [events, setEvents] = useState<FeedEvent[]>([])
  const reporter = useRef<ReturnType<typeof createReporter>>(undefined)
  // `refresh` is a new function on each render. Reached through a ref it can stay out of the
  // effect's dependencies; listed there, it would close and reopen the channel on every render.
  const latest = useRef(refresh)
  latest.current = refresh

  useEffect(() => {
    if (!isLive) return
    // The same moment limits the channel's filter and the reporter, so what the one lets through
    // the other does not reject for its date.
    const since = backendNow()
    const own = createReporter(since)
    reporter.current = own
    let gathering: ReturnType<typeof setTimeout> | undefined
    const stop = followChanges('live poker', feedsSince(since), {
      changed(change) {
        const news = own.readChange(change)
        if (news.length) setEvents((events) => addNews(events, news, backendNow()))
        // `??=` starts a timer only if none is waiting, so a burst of changes leads to one
        // refresh, counted from the first of them. Clearing the variable first lets the next
        // change start a new timer.
        gathering ??= setTimeout(() => {
          gathering = undefined
          latest.current()
        }, GATHER_MS)
      },
      // The figures still stand as they did when the connection was lost.
      joined: () => latest.current(),
    })
    // Without `clearTimeout` a refresh could still fire after a pause or after the view is closed.
    return () => {
      stop()
      clearTimeout(gathering)
      reporter.current = undefined
    }
  }, [isLive])

  // Stands after the subscribing effect, so on mount the reporter already exists. During a pause
  // there is none, and a late reading adds no events.
  useEffect(() => {
    const news = reporter.current?.readAllIns(allIns ?? []) ?? []
    if (news.length) setEvents((events) => addNews(events, news, backendNow()))
  }, [allIns])

  return { events, clear: () => setEvents([]) }
}

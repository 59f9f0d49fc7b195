/*
 * Ties the offline services to the life of a component that draws nothing but the notice of
 * waiting changes. One effect asks for the whole application to be kept as soon as the person
 * counts as a director. The other starts three services for one account, and each gives back a
 * function that ends it.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { followRenewals } from '@/core/notifications/push-subscription.ts'
import { useStaffClubs } from '@/core/session/own-clubs.ts'
import { useAuth } from '@/core/session/session.tsx'
import { startOfflineActions } from '@/offline/offline-actions.ts'
import { keepReadings } from '@/offline/readings.ts'
import { WaitingNotice } from '@/offline/WaitingNotice.tsx'
import { askAboutLateClock, isLateClock } from '@/tournament/clock/engine/late-changes.tsx'
import { correctTimes } from '@/tournament/director/correct-times.ts'
import { expectClock } from '@/tournament/director/expected-clock.ts'
import { expectEntries } from '@/tournament/seating/expected-entries.ts'
import { keepWhole } from './new-version.ts'

/** Lets a signed-in person go on without a connection: with what his screens read last, and changes that wait. */
export default function OfflineWork({ accountId }: { accountId: string }) {
  const queries = useQueryClient()
  const { isAdmin } = useAuth()
  // The hook stands left of `||` so that it runs on every render; the other way round, an
  // administrator would skip it and break React's order of hooks.
  const isDirector = useStaffClubs().length > 0 || isAdmin
  useEffect(() => {
    // There is no way back from this: if the role goes later, the effect runs again and does
    // nothing.
    if (isDirector) keepWhole()
  }, [isDirector])
  useEffect(() => {
    const stops = [
      startOfflineActions({
        queries,
        accountId,
        // Both lists are joined, so one change can carry expectations about entries and about the
        // clock.
        expect: (change) => [...expectEntries(change), ...expectClock(change)],
        correctTimes,
        late: {
          has: isLateClock,
          // Only whoever looks at this window can answer.
          ask: async (changes) => (document.hidden ? undefined : askAboutLateClock(changes)),
        },
      }),
      keepReadings(queries, accountId),
      followRenewals(accountId),
    ]
    // React calls this before it starts the effect for another account, so two accounts are not
    // followed at once.
    return () => {
      for (const stop of stops) stop()
    }
  }, [queries, accountId])
  return <WaitingNotice />
}

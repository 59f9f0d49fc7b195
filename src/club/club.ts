import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { createLogger } from '@/core/logger.ts'
import { keepCopy } from '@/core/reading/kept-copy.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { type ClubRecord, clubKey } from './served-club.ts'

export type { ClubRecord }

/** Also opens hidden clubs, which no list contains. */
export const openClub = (id: string) =>
  unwrap(backendClient.rpc('open_club', { p_id: id })) as Promise<ClubRecord | null>

/** The club that was open last is there at once, also without a connection. */
const lastOpen = keepCopy<ClubRecord>('club_record', {
  maxAgeMs: 30 * 24 * 3600_000,
  log: createLogger('Club'),
  title: 'club',
})

/** The record that this device has kept, if it belongs to the club that is looked for. */
export function findKeptClub(isSought: (club: ClubRecord) => boolean) {
  const kept = lastOpen.read()
  return kept && isSought(kept.data) ? kept : undefined
}

/** How a club presents itself; null where there is none. */
export const useClubRecord = (clubId: string) => {
  const { user } = useAuth()
  const findKept = () => findKeptClub(({ id }) => id === clubId)
  return useLiveQuery<ClubRecord | null>({
    queryKey: clubKey(clubId),
    async queryFn() {
      const club = isUuid(clubId) ? await openClub(clubId) : null
      if (club) lastOpen.write(club)
      else if (findKept()) lastOpen.forget()
      return club
    },
    initialData: () => findKept()?.data,
    initialDataUpdatedAt: () => findKept()?.timestamp,
    enabled: Boolean(clubId),
    // Before somebody signs in, the page needn't load the live connection: it reads anew each time it is opened.
    follows: user ? `club:${clubId}:record` : [],
    staleTime: user ? undefined : 0,
  })
}

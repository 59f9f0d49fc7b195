import { backendClient } from '@/core/backend/backend-client.ts'
import type { Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

const hubKey = (clubId?: string) => ['ratings', 'hub', clubId ?? 'all']

const read = (clubId?: string) => ({ p_clan_id: clubId ?? null })

/** A tournament that ends moves many ratings: one reading is enough for all of them. */
const following = (clubId?: string) => ({
  follows: (clubId
    ? [`club:${clubId}:rating`, `club:${clubId}:members`, `club:${clubId}:tournaments`]
    : ['admin:players', 'admin:tournaments']) as Subject[],
  gatherMs: 1000,
})

/** How many play and have played, in a club or everywhere. */
export const useRatingFigures = (clubId?: string) =>
  useLiveQuery({
    queryKey: [...hubKey(clubId), 'figures'],
    queryFn: () => unwrap(backendClient.rpc('get_rating_figures', read(clubId))),
    ...following(clubId),
  })

export const unratedKey = (clubId?: string) => [...hubKey(clubId), 'unrated']

/** Tournaments that have ended and still have no results. */
export const useUnratedTournaments = (clubId?: string) =>
  useLiveQuery({
    queryKey: unratedKey(clubId),
    queryFn: () => unwrap(backendClient.rpc('get_unrated_tournaments', read(clubId))),
    ...following(clubId),
  })

/** The newest results, those of one tournament together. */
export const useRecentChanges = (clubId?: string) =>
  useLiveQuery({
    queryKey: [...hubKey(clubId), 'recent'],
    queryFn: () => unwrap(backendClient.rpc('get_recent_results', read(clubId))),
    ...following(clubId),
  })

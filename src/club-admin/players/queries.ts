/*
 * Reads the tournaments of a club whose status is among the open ones, leaving out the forgotten,
 * as a live query that follows the club's tournaments.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { OPEN_STATUSES } from '@/tournament/record/statuses.ts'

/** Those that are ahead or being played, the first to begin first. */
export const useCurrentTournaments = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club-active-tournaments', clubId],
    // The id settles the order of tournaments that start at the same time.
    queryFn: () =>
      unwrap(
        backendClient
          .from('tournaments')
          .select('id, name, status')
          .eq('clan_id', clubId)
          .in('status', OPEN_STATUSES)
          .is('is_forgotten', false)
          .order('start_time')
          .order('id'),
      ),
    follows: `club:${clubId}:tournaments`,
  })

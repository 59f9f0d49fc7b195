/*
 * Reads a tournament's bounty targets as a live query. The tournament's id is part of both the
 * cache key and the followed topic, so lists of two tournaments stay apart.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

export type HuntTarget = Tables<'tournament_bounty_targets'>

/** All prices on heads in a tournament, earned or not, the newest first. */
export const useHunt = (tournamentId: string) =>
  useLiveQuery<HuntTarget[]>({
    queryKey: ['tournament', tournamentId, 'hunt'],
    // Active and claimed rows come together; describeHunt tells them apart by is_active and
    // claimed_by.
    queryFn: () =>
      unwrap(
        backendClient
          .from('tournament_bounty_targets')
          .select('*')
          .eq('tournament_id', tournamentId)
          .order('created_at', { ascending: false }),
      ),
    follows: `tournament:${tournamentId}:bounties`,
  })

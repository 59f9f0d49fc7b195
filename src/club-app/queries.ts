/*
 * Reads the community totals through a backend function and offers them as a live query, for one
 * club or for all.
 */
import dayjs from 'dayjs'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'

/**
 * The month starts at local midnight and is sent in UTC: three hours ahead of UTC, it begins at
 * 21:00 on the last day of the month before.
 */
const readFigures = async (clubId: string | undefined, isPortal: boolean) => {
  const month = dayjs().startOf('month')
  const [figures] = await unwrap(
    backendClient.rpc('get_community_figures', {
      p_month: month.toISOString(),
      p_next_month: month.add(1, 'month').toISOString(),
      p_clan_id: clubId,
      p_public_only: isPortal,
    }),
  )
  // A missing row or a null column becomes 0, so callers get plain numbers.
  return {
    players: figures?.players ?? 0,
    tournaments: figures?.tournaments ?? 0,
    games: figures?.games ?? 0,
  }
}

/** How much goes on: players, tournaments of this month and games, of a club or of all. */
export function useCommunityFigures(clubId?: string) {
  const { mode } = useSite()
  return useLiveQuery({
    queryKey: ['community-figures', clubId ?? mode],
    // The public-only flag is set just for the aggregator without a club; keying by mode keeps
    // that result apart from other modes.
    queryFn: () => readFigures(clubId, mode === 'aggregator' && !clubId),
    follows: clubId ? `club:${clubId}:tournaments` : 'tournaments:published',
    gatherMs: 5000,
  })
}

import { useMemo } from 'react'
import { useApart } from '@/player/search/use-apart.ts'
import type { Entry } from '../queries.ts'
import { describeNamesakes, hasNoSeat } from './entry-names.ts'

/** What tells those apart who have one name and no seat, by entry. */
export function useNamesakes(clubId: string | null, entries: Entry[]): Map<string, string> {
  const unseated = useMemo(() => entries.filter(hasNoSeat).flatMap(({ player }) => player ?? []), [entries])
  const known = useApart(clubId, unseated)
  return useMemo(() => describeNamesakes(entries, ({ player_id }) => known.get(player_id)), [entries, known])
}

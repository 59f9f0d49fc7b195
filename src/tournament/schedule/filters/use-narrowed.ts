import { useAuth } from '@/core/session/session.tsx'
import { useOwnPlayer } from '@/player/own-player.ts'
import { useOwnEntries } from '../own-entries.ts'
import { byStart, type ListedTournament, useUnlisted } from '../queries.ts'
import { filterTournaments, type ScheduleFilter } from './filters.ts'

/**
 * What a filter leaves of a schedule, of one club or of all, and how many the person has entered, once that is known. His own
 * are all that he has entered there, also those that the list leaves out.
 */
export function useNarrowed(
  tournaments: readonly ListedTournament[],
  filter: ScheduleFilter,
  clubId?: string,
) {
  const { isAuthenticated } = useAuth()
  const { data: player } = useOwnPlayer()
  const { entries } = useOwnEntries(player?.id ?? '', clubId)
  const own = new Set(entries?.map(({ tournament_id }) => tournament_id))
  const listed = tournaments.filter(({ id }) => own.has(id))
  const others = [...own].filter((id) => !listed.some((one) => one.id === id))
  const unlisted = useUnlisted(others.sort())
  const mine = unlisted && [...listed, ...unlisted].sort(byStart)
  return {
    shown: filterTournaments(filter.isMine ? (mine ?? listed) : tournaments, filter, own),
    mine: entries || !isAuthenticated ? mine?.length : undefined,
  }
}

import { useAuth } from '@/core/session/session.tsx'
import { useOwnPlayer } from '@/player/own-player.ts'
import { usePlayerEntries } from '../player-entries.ts'
import { byStart, type ListedTournament, useUnlisted } from '../queries.ts'
import { filterTournaments, type ScheduleFilter } from './filters.ts'

/**
 * What a filter leaves of a schedule, and how many the person has entered, once that is known. Where clubs stand side by
 * side, his own are all that he has entered, also those of hidden clubs.
 */
export function useNarrowed(tournaments: readonly ListedTournament[], filter: ScheduleFilter) {
  const { isAuthenticated } = useAuth()
  const { data: player } = useOwnPlayer()
  const { data: entries } = usePlayerEntries(player?.id ?? '')
  const own = new Set(entries?.map(({ tournament_id }) => tournament_id))
  const listed = tournaments.filter(({ id }) => own.has(id))
  const others = [...own].filter((id) => !listed.some((one) => one.id === id))
  const unlisted = useUnlisted(filter.clubId === undefined ? [] : others.sort())
  const mine = unlisted && [...listed, ...unlisted].sort(byStart)
  return {
    shown: filterTournaments(filter.isMine ? (mine ?? listed) : tournaments, filter, own),
    mine: entries || !isAuthenticated ? mine?.length : undefined,
  }
}

import { useAuth } from '@/core/session/session.tsx'
import { useOwnPlayer } from '@/player/own-player.ts'
import { usePlayerEntries } from '../player-entries.ts'
import type { ListedTournament } from '../queries.ts'
import { filterTournaments, type ScheduleFilter } from './filters.ts'

/** What a filter leaves of a schedule, and how many of the whole the person has entered, once that is known. */
export function useNarrowed(tournaments: readonly ListedTournament[], filter: ScheduleFilter) {
  const { isAuthenticated } = useAuth()
  const { data: player } = useOwnPlayer()
  const { data: entries } = usePlayerEntries(player?.id ?? '')
  const own = new Set(entries?.map(({ tournament_id }) => tournament_id))
  return {
    shown: filterTournaments(tournaments, filter, own),
    mine: entries || !isAuthenticated ? tournaments.filter(({ id }) => own.has(id)).length : undefined,
  }
}

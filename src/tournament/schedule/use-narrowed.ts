import { useOwnPlayer } from '@/player/own-player.ts'
import { filterTournaments, type ScheduleFilter } from './filters.ts'
import { usePlayerRegistrations } from './player-registrations.ts'
import type { ListedTournament } from './queries.ts'

/** What a filter leaves of a schedule, and how many of the whole the person has entered. */
export function useNarrowed(tournaments: readonly ListedTournament[], filter: ScheduleFilter) {
  const { data: player } = useOwnPlayer()
  const { data: entries = [] } = usePlayerRegistrations(player?.id ?? '')
  const own = new Set(entries.map(({ tournament_id }) => tournament_id))
  return {
    shown: filterTournaments(tournaments, filter, own),
    mine: tournaments.filter(({ id }) => own.has(id)).length,
  }
}

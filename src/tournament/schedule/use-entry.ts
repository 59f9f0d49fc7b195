import { useNow } from '@/core/device/use-now.ts'
import { useOwnClubs } from '@/core/session/own-clubs.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { entryState } from './entry-state.ts'
import { usePlayerEntries } from './player-entries.ts'
import { type ListedTournament, useQueuePlaces } from './queries.ts'

/** What the signed-in person can do about a tournament. All cards of a page share one reading. */
export function useEntry(tournament: ListedTournament) {
  const own = useOwnPlayer()
  const player = own.data
  const id = player?.id ?? ''
  const ownEntries = usePlayerEntries(id)
  const queues = useQueuePlaces(id)
  const { data: entries } = ownEntries
  const { data: waiting } = queues
  const { data: clubs } = useOwnClubs()
  const isHere = ({ tournament_id }: { tournament_id: string | null }) => tournament_id === tournament.id
  const entry = entries?.find(isHere)
  const place = waiting?.find(isHere)
  const now = useNow(place?.notified_at ? 'second' : 'minute')
  return {
    player,
    entry,
    now,
    state: entryState(tournament, { entry, waiting: place }, now),
    /** By entering he joins the club, which learns his contacts. */
    joinsClub: Boolean(player && tournament.club && clubs?.every(({ id }) => id !== tournament.clan_id)),
    /** Whether he has a place isn't known yet, and perhaps not before the connection is back. */
    isPending: ownEntries.isPending || queues.isPending,
    isReading: own.isLoading || ownEntries.isLoading || queues.isLoading,
  }
}

import { isRatedIn, useHeardClubs } from '@/player/clubs.ts'
import { isSeated } from './own-places.ts'
import { usePlayerEntries } from './player-entries.ts'

/**
 * Where a player is entered, as his own pages show it. What clubs have entered him in waits, `unheard`, until he asks to see
 * it; of a club that he has left only a seat at its table is told. The pages of a club show all that he plays there.
 */
export function useOwnEntries(playerId: string, clubId?: string) {
  const all = usePlayerEntries(playerId)
  const { clubs, isHeard } = useHeardClubs(clubId ? '' : playerId)
  if (clubId)
    return {
      queries: [all],
      entries: all.data?.filter(({ tournament }) => tournament.clan_id === clubId),
      unheard: [],
      rating: [],
    }
  const others = all.data?.filter((entry) => !entry.is_own && !isHeard(entry.tournament.clan_id)) ?? []
  const listed = clubs.data?.filter(({ id, has_joined }) => !has_joined && !isHeard(id)) ?? []
  const isEntered = ({ id }: { id: string }) => others.some(({ tournament }) => tournament.clan_id === id)
  const seats = others.filter(isSeated).flatMap(({ tournament }) => tournament.clan_id ?? [])
  return {
    queries: [all, clubs],
    entries: clubs.data && all.data?.filter((entry) => !others.includes(entry)),
    /** The clubs that wait to be heard. */
    unheard: clubs.data ? [...new Set([...listed.filter(isEntered).map(({ id }) => id), ...seats])] : [],
    /** Those that only have games or a rating of his. */
    rating: listed.filter((club) => isRatedIn(club) && !isEntered(club)).map(({ id }) => id),
  }
}

import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { readPlayer } from '@/player/own-player.ts'
import { isSeated } from '@/tournament/schedule/own-places.ts'
import { usePlayerEntries } from '@/tournament/schedule/player-entries.ts'

/** Null for an address that leads to nobody. */
export const usePublicPlayer = (id: string) =>
  useLiveQuery({
    queryKey: ['public-player', id],
    queryFn: async () => (isUuid(id) ? readPlayer(id) : null),
    enabled: Boolean(id),
    follows: `player:${id}:record`,
  })

async function readClubs(playerId: string) {
  const clubs = await unwrap(backendClient.rpc('get_player_clubs', { p_player_id: playerId }))
  return clubs.map((club) => ({ ...club, id: club.id ?? '', name: club.name ?? '' }))
}

const useClubsOfPlayer = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player-clubs', playerId],
    queryFn: () => readClubs(playerId),
    follows: [`own:${playerId}:clubs`, `player:${playerId}:results`],
  })

/** The clubs that the player has joined, with his figures there. The portal names public clubs only. */
export function usePlayerClubs(playerId: string) {
  const { mode } = useSite()
  const { data = [] } = useClubsOfPlayer(playerId)
  return data.filter((club) => club.has_joined && (mode === 'platform' || club.is_public))
}

/**
 * Where a player is entered, by himself or by a club, as his own pages show it. A club that he has left is no longer heard,
 * unless he sits at its table. The pages of a club show all that he plays there.
 */
export function useOwnEntries(playerId: string, clubId?: string) {
  const all = usePlayerEntries(playerId)
  const clubs = useClubsOfPlayer(playerId)
  if (clubId)
    return {
      queries: [all],
      entries: all.data?.filter(({ tournament }) => tournament.clan_id === clubId),
    }
  const heard = clubs.data?.map(({ id }) => id)
  return {
    queries: [all, clubs],
    entries:
      heard &&
      all.data?.filter(
        (entry) =>
          entry.is_own ||
          isSeated(entry) ||
          !entry.tournament.clan_id ||
          heard.includes(entry.tournament.clan_id),
      ),
  }
}

/** Clubs that have entered him in their tournaments without his having joined them; on a club's pages only that one. */
export function useClubsToJoin(playerId: string, clubId?: string) {
  const { data: clubs = [] } = useClubsOfPlayer(playerId)
  const { data: entries = [] } = usePlayerEntries(playerId)
  return clubs.filter(
    ({ id, has_joined, games_played }) =>
      !has_joined &&
      (!clubId || id === clubId) &&
      (games_played || entries.some(({ is_own, tournament }) => !is_own && tournament.clan_id === id)),
  )
}

export type PlayerClub = ReturnType<typeof usePlayerClubs>[number]

import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { useClubsOfPlayer, useHeardClubs } from '@/player/clubs.ts'
import { readPlayer } from '@/player/own-player.ts'
import { usePlayerEntries } from '@/tournament/schedule/player-entries.ts'

async function findPlayer(id: string) {
  const player = await readPlayer(id)
  if (player) return player
  const present = await unwrap(backendClient.rpc('get_present_player', { p_player_id: id }))
  return present ? readPlayer(present) : null
}

/**
 * Null for an address that leads to nobody. Who has turned out to be the same person as another player is found under the id
 * that he has now.
 */
export const usePublicPlayer = (id: string) =>
  useLiveQuery({
    queryKey: ['public-player', id],
    queryFn: async () => (isUuid(id) ? findPlayer(id) : null),
    enabled: Boolean(id),
    follows: `player:${id}:record`,
  })

/** The clubs that the player has joined, with his figures there. The portal names public clubs only. */
export function usePlayerClubs(playerId: string) {
  const { mode } = useSite()
  const { data = [] } = useClubsOfPlayer(playerId)
  return data.filter((club) => club.has_joined && (mode === 'platform' || club.is_public))
}

/**
 * Clubs that have entered him in their tournaments without his having joined them, once he has asked which; on a club's pages
 * only that one.
 */
export function useClubsToJoin(playerId: string, clubId?: string) {
  const { clubs, isHeard } = useHeardClubs(playerId)
  const { data: entries = [] } = usePlayerEntries(playerId)
  return (clubs.data ?? []).filter(
    ({ id, has_joined, games_played }) =>
      !has_joined &&
      (clubId ? id === clubId : isHeard(id)) &&
      (games_played || entries.some(({ is_own, tournament }) => !is_own && tournament.clan_id === id)),
  )
}

export type PlayerClub = ReturnType<typeof usePlayerClubs>[number]

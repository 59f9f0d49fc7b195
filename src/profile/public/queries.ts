import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isRatedIn, useClubsOfPlayer, useHeardClubs } from '@/player/clubs.ts'
import { usePlayerEntries } from '@/tournament/schedule/player-entries.ts'

/**
 * Null for an address that leads to nobody. Who has turned out to be the same person as another player is found under the id
 * that he has now. Clubs may have noted him several times: the figures are those of all that together.
 */
export const usePublicPlayer = (id: string) =>
  useLiveQuery({
    queryKey: ['public-player', id],
    queryFn: async () =>
      isUuid(id) ? unwrap(backendClient.rpc('get_person', { p_player_id: id }).maybeSingle()) : null,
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
 * Clubs that have entered him in their tournaments or keep his rating without his having joined them, once he has asked which;
 * on a club's pages only that one.
 */
export function useClubsToJoin(playerId: string, clubId?: string) {
  const { clubs, isHeard } = useHeardClubs(playerId)
  const { data: entries = [] } = usePlayerEntries(playerId)
  return (clubs.data ?? []).filter(
    (club) =>
      !club.has_joined &&
      (clubId ? club.id === clubId : isHeard(club.id)) &&
      (isRatedIn(club) ||
        entries.some(({ is_own, tournament }) => !is_own && tournament.clan_id === club.id)),
  )
}

export type PlayerClub = ReturnType<typeof usePlayerClubs>[number]

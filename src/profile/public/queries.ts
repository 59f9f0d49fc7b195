import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { PUBLIC_PLAYER_COLUMNS } from '@/core/session/player-record.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Player } from '@/player/own-player.ts'

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

async function findPlayer(id: string): Promise<Player | null> {
  if (!UUID.test(id)) return null
  const { data, error } = await backendClient
    .from('players')
    .select(PUBLIC_PLAYER_COLUMNS)
    .eq('id', id)
    .maybeSingle()
  if (error) throw error
  return data
}

/** Null for an address that leads to nobody. */
export const usePublicPlayer = (id: string) =>
  useLiveQuery({
    queryKey: ['public-player', id],
    queryFn: () => findPlayer(id),
    enabled: Boolean(id),
    follows: `player:${id}:record`,
  })

async function readClubs(playerId: string) {
  const [memberships, ratings] = await Promise.all([
    unwrap(
      backendClient
        .from('clan_members')
        .select('club:clans(id, name, logo_url, primary_color, is_public, subdomain)')
        .eq('player_id', playerId)
        .order('joined_at'),
    ),
    unwrap(
      backendClient
        .from('club_ratings')
        .select('clan_id, elo_rating, games_played, wins')
        .eq('player_id', playerId),
    ),
  ])
  return memberships.map(({ club }) => ({ ...club, rating: ratings.find((one) => one.clan_id === club.id) }))
}

/** The player's clubs with his figures there. The portal names public clubs only. */
export function usePlayerClubs(playerId: string) {
  const { mode } = useSite()
  const { data } = useLiveQuery({
    queryKey: ['player-clubs', playerId],
    queryFn: () => readClubs(playerId),
    follows: `player:${playerId}:clubs`,
  })
  return data?.filter((club) => mode === 'platform' || club.is_public) ?? []
}

export type PlayerClub = ReturnType<typeof usePlayerClubs>[number]

import { backendClient } from '@/core/backend/backend-client.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { STARTING_RATING } from './ratings.ts'

async function readClubs(playerId: string) {
  const clubs = await unwrap(backendClient.rpc('get_player_clubs', { p_player_id: playerId }))
  return clubs.map((club) => ({ ...club, id: club.id ?? '', name: club.name ?? '' }))
}

/** The clubs that list a player, with his figures there, but for those that he has left. */
export const useClubsOfPlayer = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player-clubs', playerId],
    queryFn: () => readClubs(playerId),
    enabled: Boolean(playerId),
    follows: [`own:${playerId}:clubs`, `player:${playerId}:results`],
  })

export type ClubOfPlayer = Awaited<ReturnType<typeof readClubs>>[number]

/** He has played there, or the club has brought his figures along from earlier books. */
export const isRatedIn = ({ games_played, elo_rating }: ClubOfPlayer) =>
  Boolean(games_played) || (elo_rating ?? STARTING_RATING) !== STARTING_RATING

const KEY = 'heard_clubs'
const NONE: Record<string, boolean> = {}
const load = () => loadDeviceSettings(KEY, NONE)

/** From now on the player reads on this device what these clubs write, or no longer. */
export function hearClubs(clubIds: readonly string[], isHeard = true) {
  try {
    saveDeviceSettings(KEY, NONE, Object.fromEntries(clubIds.map((id) => [id, isHeard])))
  } catch {
    // Without storage it holds until the page is left.
  }
}

/**
 * Anybody can found a club, call it and its tournaments what he likes, and enter others there. So what a club has written
 * stands on somebody's own pages once he has joined it, or asked to see it.
 */
export function useHeardClubs(playerId: string) {
  const clubs = useClubsOfPlayer(playerId)
  const heard = useDeviceSettings(load)
  return {
    clubs,
    isHeard: (clubId: string | null) =>
      !clubId ||
      heard[clubId] === true ||
      clubs.data?.some(({ id, has_joined }) => id === clubId && has_joined) === true,
  }
}

import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS } from '../queries.ts'
import { type Duration, expiryOf } from './durations.ts'

export const BANS = ['poker bans']

const readBans = (since: string) =>
  readAllRows(() =>
    backendClient
      .from('poker_bans')
      .select('*, player:players!inner(id, name, avatar_url, seats:poker_table_players(id))')
      .or(`expires_at.is.null,expires_at.gt.${since}`)
      .order('banned_at')
      .order('id'),
  )

export type Ban = Awaited<ReturnType<typeof readBans>>[number]

const readPlayEndedByBan = (playerId: string, duration: Duration) =>
  unwrap(
    backendClient.rpc('find_play_ended_by_ban', {
      p_player_id: playerId,
      p_expires_at: expiryOf(duration, backendNow()),
    }),
  )

/** What such a ban would take from a player. */
export const usePlayEndedByBan = (playerId: string, duration: Duration) =>
  useLiveQuery({
    queryKey: ['ended by ban', playerId, duration],
    queryFn: () => readPlayEndedByBan(playerId, duration),
    enabled: Boolean(playerId),
    follows: ['online:tables', `player:${playerId}:online`],
    gatherMs: GATHER_MS,
    staleTime: 0,
  })

export type PlayEndedByBan = Awaited<ReturnType<typeof readPlayEndedByBan>>[number]

/** A ban takes effect at a table when the hand is over: until then the player keeps his seat. */
export const isStillSeated = ({ player }: Ban) => player.seats.length > 0

/** The bans in force. One that ends while the list is open stays listed, so that no row moves under the finger. */
export function useBans() {
  const [opened] = useState(backendNow)
  const isWaited = useQueryClient().getQueryData<Ban[]>(BANS)?.some(isStillSeated)
  const query = useLiveQuery({
    queryKey: BANS,
    queryFn: () => readBans(new Date(opened).toISOString()),
    follows: isWaited ? ['online:bans', 'online:tables'] : 'online:bans',
    gatherMs: GATHER_MS,
  })
  return {
    ...query,
    data: query.data?.filter(({ expires_at }) => !expires_at || Date.parse(expires_at) > opened),
  }
}

import { useQuery } from '@tanstack/react-query'
import { backendClient } from './backend-client.ts'
import { findOrCreateOwnPlayer, PUBLIC_PLAYER_COLUMNS } from './player-record.ts'
import { useAuth } from './session.tsx'
import { useLiveQuery } from './use-live-query.ts'
import { unwrap } from './write.ts'

/** What everybody may know of a player. */
export type Player = Awaited<ReturnType<typeof readPlayer>>

const readPlayer = (id: string) =>
  unwrap(backendClient.from('players').select(PUBLIC_PLAYER_COLUMNS).eq('id', id).single())

/**
 * The player that the signed-in person is, kept current. An account that has none gets one. Without an account
 * there is nothing to wait for: `isEnabled` is false.
 */
export function useOwnPlayer() {
  const { user, userProfile } = useAuth()
  const found = useQuery({
    queryKey: ['own-player', user?.id],
    enabled: Boolean(user),
    staleTime: Number.POSITIVE_INFINITY,
    queryFn: () => (user ? findOrCreateOwnPlayer(user, userProfile) : Promise.reject()),
  })
  const id = found.data?.id ?? ''
  const record = useLiveQuery({
    queryKey: ['player', id],
    enabled: Boolean(id),
    queryFn: () => readPlayer(id),
    initialData: found.data,
    initialDataUpdatedAt: found.dataUpdatedAt,
    follows: `player:${id}:record`,
  })
  return id ? record : found
}

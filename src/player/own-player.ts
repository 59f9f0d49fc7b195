import type { User } from '@supabase/auth-js'
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { askAhead } from '@/core/reading/ask-ahead.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { findOrCreateOwnPlayer, PUBLIC_PLAYER_COLUMNS } from '@/core/session/player-record.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'

/** What everybody may know of a player. */
export type Player = NonNullable<Awaited<ReturnType<typeof readPlayer>>>

const readPlayer = (id: string) =>
  unwrap(backendClient.from('players').select(PUBLIC_PLAYER_COLUMNS).eq('id', id).maybeSingle())

const ownPlayerKey = (accountId: string | undefined) => ['own-player', accountId]

export const askForOwnPlayer = (user: User) =>
  askAhead(ownPlayerKey(user.id), () => findOrCreateOwnPlayer(user))

/**
 * The player that the signed-in person is, kept current. An account that has none gets one. Without an account
 * there is nothing to wait for: `isEnabled` is false.
 */
export function useOwnPlayer() {
  const { user, userProfile } = useAuth()
  const found = useQuery({
    queryKey: ownPlayerKey(user?.id),
    enabled: Boolean(user),
    staleTime: Number.POSITIVE_INFINITY,
    queryFn: () => (user ? findOrCreateOwnPlayer(user, userProfile) : Promise.reject()),
  })
  const id = found.data?.id ?? ''
  const record = useLiveQuery({
    queryKey: ['player', id],
    enabled: Boolean(id),
    async queryFn() {
      const player = await readPlayer(id)
      if (player) return player
      // On another device he has joined two accounts, and goes on as the player of the other one.
      const { data } = await found.refetch({ throwOnError: true })
      return data ?? Promise.reject(new Error('No player'))
    },
    initialData: found.data,
    initialDataUpdatedAt: found.dataUpdatedAt,
    follows: `player:${id}:record`,
  })
  return id ? record : found
}

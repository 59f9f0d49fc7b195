import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** For a week they come back as they were. Without ids, all whom the club has taken out together for the last time. */
export const returnMembers = (clubId: string, playerIds?: string[]) =>
  unwrap(backendClient.rpc('return_members', { p_clan_id: clubId, p_player_ids: playerIds }))

interface RemovedMembers {
  at: string
  players: number
}

export const removedMembersKey = (clubId: string | undefined) => ['removed members', clubId ?? null]

/** Those whom `returnMembers` brings back; null where there are none. */
export const useRemovedMembers = (clubId: string | undefined) =>
  useQuery({
    queryKey: removedMembersKey(clubId),
    queryFn: async () => {
      const removed = await unwrap(backendClient.rpc('get_removed_members', { p_clan_id: clubId ?? '' }))
      return removed as unknown as RemovedMembers | null
    },
    enabled: Boolean(clubId),
    staleTime: 0,
  })

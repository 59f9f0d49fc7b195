import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { hasClubRole } from '@/core/session/club-role.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

/**
 * Whoever opens a club's pages is on its list from then on; what it learns of him he decides when he enters. Says whether
 * he also runs it.
 */
export function useClubMembership(clubId: string) {
  const { user } = useAuth()
  const { data: player } = useOwnPlayer()
  const { data: role } = useQuery({
    queryKey: ['club-membership', clubId, player?.id],
    enabled: Boolean(clubId && user && player),
    staleTime: Number.POSITIVE_INFINITY,
    async queryFn() {
      // A role that he has already stays.
      await unwrap(
        backendClient.rpc('ensure_club_membership', {
          p_player_id: player?.id ?? '',
          p_clan_id: clubId,
          p_role: 'member',
        }),
      )
      const account = user?.id ?? ''
      return (
        (await unwrap(backendClient.rpc('get_club_role', { p_user_id: account, p_clan_id: clubId }))) ?? ''
      )
    },
  })
  return { isStaff: hasClubRole(role, 'vovivudu') }
}

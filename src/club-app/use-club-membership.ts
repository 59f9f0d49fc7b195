import { useQuery, useQueryClient } from '@tanstack/react-query'
import type { ClubRecord } from '@/club/club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

const MEMBERSHIP = 'club-membership'

/**
 * Whoever opens a club's pages becomes a member, unless he is a guest. The club sees his contacts only after he has
 * joined it himself. Answers whether there is still nothing for him to see: a hidden club shows itself to members only.
 */
export function useClubMembership(club: ClubRecord | null): boolean {
  const { user } = useAuth()
  const { data: player, isLoading } = useOwnPlayer()
  const queries = useQueryClient()
  const clubId = club?.id ?? ''
  const membership = useQuery({
    queryKey: [MEMBERSHIP, clubId, player?.id],
    enabled: Boolean(clubId && player && user && !user.is_anonymous),
    // Once: whoever leaves the club on its pages has left.
    staleTime: Number.POSITIVE_INFINITY,
    async queryFn() {
      const known = await unwrap(
        backendClient.rpc('get_club_role', { p_user_id: user?.id ?? '', p_clan_id: clubId }),
      )
      if (known) return known
      const own = { p_player_id: player?.id ?? '', p_clan_id: clubId, p_role: 'member' }
      await unwrap(backendClient.rpc('ensure_club_membership', own))
      // A member of a hidden club may see more than before.
      queries.invalidateQueries({ predicate: ({ queryKey }) => queryKey[0] !== MEMBERSHIP })
      return 'member'
    },
  })
  return club?.is_public === false && (isLoading || membership.isLoading)
}

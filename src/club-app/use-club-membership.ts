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
      const playerId = player?.id ?? ''
      const [known, place] = await Promise.all([
        unwrap(backendClient.rpc('get_club_role', { p_user_id: user?.id ?? '', p_clan_id: clubId })),
        unwrap(
          backendClient
            .from('clan_members')
            .select('is_own')
            .match({ clan_id: clubId, player_id: playerId })
            .maybeSingle(),
        ),
      ])
      // Whom the club has entered becomes one of its own by coming himself.
      if (known && (known !== 'member' || place?.is_own)) return known
      const own = { p_player_id: playerId, p_clan_id: clubId, p_role: 'member' }
      await unwrap(backendClient.rpc('ensure_club_membership', own))
      // A member of a hidden club may see more than before.
      queries.invalidateQueries({ predicate: ({ queryKey }) => queryKey[0] !== MEMBERSHIP })
      return 'member'
    },
  })
  return club?.is_public === false && (isLoading || membership.isLoading)
}

import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { isClanRole } from '@/player/family/family.ts'

/** A club's members with the figures they have there; who has none yet is shown with his own. The newest first. */
async function readMembers(clubId: string, ids?: string[]) {
  const members = await readAllRows(() => {
    const rows = backendClient
      .from('clan_members')
      .select(
        `hierarchy_role, player:players(id, name, avatar_url, elo_rating, games_played, wins, manual_rank,
          club_ratings(elo_rating, games_played, wins))`,
      )
      .eq('clan_id', clubId)
      .eq('player.club_ratings.clan_id', clubId)
      .order('joined_at', { ascending: false })
      // A list from a file comes in at one moment.
      .order('player(name)')
      .order('id')
    return ids ? rows.in('player_id', ids) : rows
  })
  return members.map(({ hierarchy_role, player: { club_ratings, ...player } }) => ({
    ...player,
    ...club_ratings[0],
    isFamily: isClanRole(hierarchy_role),
  }))
}

export type ClubMember = Awaited<ReturnType<typeof readMembers>>[number]

/** For `useLiveQuery`: every screen that lists a club's members shares one reading. */
export const clubMembersQuery = (clubId: string) => ({
  queryKey: ['club members', clubId],
  queryFn: () => readMembers(clubId),
  readRows: (ids: string[]) => readMembers(clubId, ids),
  newRows: 'first' as const,
  follows: [`club:${clubId}:members`, `club:${clubId}:rating`] as const,
})

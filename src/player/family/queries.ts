/*
 * Reads a player's family and whether he can be invited, and keeps both answers live. Each hook
 * hands `useLiveQuery` a reader that sends its independent requests together and then lets the
 * rules of `family.ts` judge the rows. The members can only be read after the clan has been
 * settled, so they come in a second step. The exported types are derived from what the readers
 * return, so changing a returned field changes them for whoever imports them.
 */
import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type ClanRole, findFamily, findObstacle, isClanRole, sortFamily } from './family.ts'

const CLAN = 'id, name, description, don_player_id, emblem_id, seal_id, total_rating, created_at'

async function readMembers(clanId: string) {
  const members = await unwrap(backendClient.rpc('get_family', { p_clan_id: clanId }))
  // The outer `id` is that of the member's row, by which roles are changed, while `player.id` is
  // the player's own; the remaining columns go into `player`.
  return sortFamily(
    members.map(({ id, player_id, hierarchy_role, ...player }) => ({
      id,
      player_id: player_id ?? '',
      hierarchy_role: hierarchy_role as ClanRole,
      player: { id: player_id ?? '', ...player },
    })),
  )
}

export type FamilyMember = Awaited<ReturnType<typeof readMembers>>[number]

async function readFamily(playerId: string) {
  const [owned, memberships, invitations] = await Promise.all([
    unwrap(
      backendClient.from('clans').select(CLAN).eq('don_player_id', playerId).order('created_at').limit(1),
    ),
    unwrap(
      backendClient
        .from('clan_members')
        .select(`id, clan_id, hierarchy_role, joined_at, shares_contacts, clan:clans(${CLAN})`)
        .eq('player_id', playerId),
    ),
    unwrap(
      backendClient
        .from('clan_invitations')
        .select('id, clan_id, status, clan:clans(name, emblem_id, seal_id, total_rating)')
        .eq('player_id', playerId)
        .in('status', ['pending', 'accepted'])
        .order('created_at', { ascending: false }),
    ),
  ])
  // A club that he heads wins over any he joined, and of several the oldest is taken. Otherwise
  // the one that `findFamily` picks counts, and without that the members stay empty.
  const clan = owned[0] ?? findFamily(memberships)?.clan
  const members = clan ? await readMembers(clan.id) : []
  return {
    clan: clan ?? null,
    isHead: Boolean(owned[0]),
    /** The head first. */
    members,
    /** The player's own place, which he gives up when he leaves. */
    membership: members.find(({ player_id }) => player_id === playerId) ?? null,
    /** Open invitations, and accepted ones of families that the player has left since. */
    invitations: invitations.filter(
      ({ clan_id }) => !memberships.some((one) => one.clan_id === clan_id && isClanRole(one.hierarchy_role)),
    ),
  }
}

export type Family = Awaited<ReturnType<typeof readFamily>>
export type Clan = NonNullable<Family['clan']>
export type ClanInvitation = Family['invitations'][number]

export const familyKey = (playerId: string) => ['family', playerId]

/** The family that a player heads or belongs to, and who would have him in theirs. */
export function useFamily(playerId: string) {
  const queryKey = familyKey(playerId)
  // Which clan to follow is known only from an earlier result, so it is taken from the cache.
  // Until a clan is stored there, only the player's own two topics are followed.
  const clanId = useQueryClient().getQueryData<Family>(queryKey)?.clan?.id
  return useLiveQuery({
    queryKey,
    queryFn: () => readFamily(playerId),
    enabled: Boolean(playerId),
    follows: [
      `own:${playerId}:clubs`,
      `own:${playerId}:invitations`,
      ...(clanId ? ([`club:${clanId}:record`, `club:${clanId}:members`] as const) : []),
    ],
  })
}

/**
 * Existence is all that counts for `headed`, hence one row with only its id. A head is refused by
 * that alone, even when no membership row names him.
 */
async function readInvitable(playerId: string, clanId: string) {
  const [memberships, headed, invitations] = await Promise.all([
    unwrap(
      backendClient
        .from('clan_members')
        .select('hierarchy_role, joined_at, shares_contacts')
        .eq('player_id', playerId),
    ),
    unwrap(backendClient.from('clans').select('id').eq('don_player_id', playerId).limit(1)),
    unwrap(
      backendClient
        .from('clan_invitations')
        .select('id')
        .eq('clan_id', clanId)
        .eq('player_id', playerId)
        .eq('status', 'pending'),
    ),
  ])
  return {
    invitation: invitations[0] ?? null,
    obstacle: findObstacle(memberships, headed.length > 0),
  }
}

/** Whether a family's head can invite a player, and what he has sent him already. */
export const useInvitable = (playerId: string, clanId: string) =>
  useLiveQuery({
    queryKey: ['invitable', playerId, clanId],
    queryFn: () => readInvitable(playerId, clanId),
    enabled: Boolean(clanId),
    follows: [`club:${clanId}:members`, `club:${clanId}:invitations`],
  })

/*
 * Lists the staff roles offered to the signed-in player and sends his answer. The read goes
 * straight to `club_staff`, while both answers go through database functions that take the club's
 * id. Each answer reloads the offers and the person's own club role, since it may change both.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

const roleOffersKey = ['club staff', 'offers']

/**
 * An offer is an active row whose `accepted_at` is still null; the oldest comes first.
 */
const readRoleOffers = (playerId: string) =>
  unwrap(
    backendClient
      .from('club_staff')
      .select('role, club:clans(id, name)')
      .eq('player_id', playerId)
      .eq('is_active', true)
      .is('accepted_at', null)
      .order('created_at'),
  )

/** Clubs that have named the person to their staff and wait for his answer. */
export function useRoleOffers() {
  const { data: player } = useOwnPlayer()
  // Until the player is known the id is empty, and `enabled` keeps the query from running with it.
  const id = player?.id ?? ''
  return useLiveQuery({
    queryKey: [...roleOffersKey, id],
    queryFn: () => readRoleOffers(id),
    enabled: Boolean(id),
    follows: `own:${id}:invitations`,
  })
}

export const useAcceptRole = () =>
  useWrite((clubId: string) => unwrap(backendClient.rpc('accept_club_role', { p_clan_id: clubId })), {
    done: 'Вы в команде клуба',
    failed: 'Не удалось принять приглашение',
    reloads: [roleOffersKey, USER_CLUB_KEY],
  })

/** Declines a role that was offered, or gives up the one that the person has. */
export const useLeaveRole = () =>
  useWrite((clubId: string) => unwrap(backendClient.rpc('leave_club_role', { p_clan_id: clubId })), {
    done: 'Вы отказались от роли в клубе',
    failed: 'Не удалось отказаться от роли',
    reloads: [roleOffersKey, USER_CLUB_KEY],
  })

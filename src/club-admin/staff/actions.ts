import { backendClient } from '@/core/backend-client.ts'
import { unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { roleOffersKey } from './queries.ts'

export const useAcceptRole = () =>
  useWrite((clubId: string) => unwrap(backendClient.rpc('accept_club_role', { p_clan_id: clubId })), {
    done: 'Вы в команде клуба',
    failed: 'Не удалось принять приглашение',
    reloads: [roleOffersKey],
  })

/** Declines a role that was offered, or gives up the one that the person has. */
export const useLeaveRole = () =>
  useWrite((clubId: string) => unwrap(backendClient.rpc('leave_club_role', { p_clan_id: clubId })), {
    done: 'Вы отказались от роли в клубе',
    failed: 'Не удалось отказаться от роли',
    reloads: [roleOffersKey],
  })

import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type PlayerRegistration, playerRegistrationsKey } from './player-registrations.ts'

/** Frees the player's place, which goes to the next in the queue. */
export const useCancelRegistration = (playerId: string) =>
  useWrite(
    ({ id }: PlayerRegistration) =>
      unwrap(backendClient.rpc('remove_tournament_registration', { p_registration_id: id })),
    {
      done: 'Регистрация отменена',
      failed: 'Не удалось отменить регистрацию',
      reloads: [playerRegistrationsKey(playerId)],
    },
  )

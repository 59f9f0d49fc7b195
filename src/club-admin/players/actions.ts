import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { type NewClubPlayer, toStoredPlayer } from './new-player.ts'

/** Brings in the player with this id, or a new one. */
export const addClubPlayer = (clubId: string, player: NewClubPlayer, player_id?: string) =>
  unwrap(
    backendClient.rpc('add_club_player', {
      p_clan_id: clubId,
      p_person: { ...toStoredPlayer(player), player_id },
    }),
  )

/** Takes somebody out of the club; his rating there, his account and his results stay. */
export const useRemoveMember = (clubId: string) =>
  useWrite(
    (playerId: string) =>
      changedRows(
        backendClient.from('clan_members').delete().eq('clan_id', clubId).eq('player_id', playerId),
      ),
    { done: 'Игрок удалён из клуба', failed: 'Ошибка при удалении' },
  )

import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { type KnownPlayer, type NewClubPlayer, toWire } from './new-player.ts'

/** Whom the platform knows of these people, in their order; of others it tells nothing. */
export const findPlayers = async (clubId: string, people: readonly Partial<NewClubPlayer>[]) =>
  (await unwrap(
    backendClient.rpc('find_players', { p_clan_id: clubId, p_people: [...people] }),
  )) as unknown as (KnownPlayer | null)[]

/** The player of the platform whom the form means. */
export const findExistingPlayer = async (
  clubId: string,
  { name, phone, email, telegram_username }: NewClubPlayer,
) => (await findPlayers(clubId, [{ name, phone, email, telegram_username }]))[0] ?? null

export const addClubPlayer = (clubId: string, player: NewClubPlayer) =>
  unwrap(backendClient.rpc('add_club_player', { p_clan_id: clubId, p_person: toWire(player) }))

/** Takes somebody out of the club; his rating there, his account and his results stay. */
export const useRemoveMember = (clubId: string) =>
  useWrite(
    (playerId: string) =>
      changedRows(
        backendClient
          .from('clan_members')
          .delete()
          .eq('clan_id', clubId)
          .eq('player_id', playerId)
          .select('id'),
      ),
    { done: 'Игрок удалён из клуба', failed: 'Ошибка при удалении' },
  )

import { CLUB_ROLE_LABELS, type ClubRole } from '@/club/roles.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { type NewClubPlayer, toStoredPlayer } from './new-player.ts'

/** Brings in the player with this id, or a new one. */
export const addClubPlayer = (clubId: string, player: NewClubPlayer, player_id?: string) =>
  unwrap(
    backendClient.rpc('add_club_player', {
      p_clan_id: clubId,
      p_person: { ...toStoredPlayer(player), player_id },
    }),
  )

interface Removed {
  id: string
  name: string
  role: ClubRole
}

/** Takes somebody out of the club; his rating there, his account and his results stay. A role ends with it, so that is asked. */
export function useRemoveMember(clubId: string) {
  const offerBack = useOfferBack(
    (id: string) =>
      changedRows(backendClient.from('clan_members').insert({ clan_id: clubId, player_id: id })),
    { done: 'Игрок снова в клубе', failed: 'Не удалось вернуть игрока' },
  )
  return useWrite(
    async ({ id, name, role }: Removed) => {
      const isWanted =
        role === 'member' ||
        (await confirm({
          title: `Удалить из клуба: ${name}?`,
          text: `Вместе с местом в клубе закончится роль «${CLUB_ROLE_LABELS[role]}»: турниры и контакты клуба закроются. Вернуть роль можно будет под «Персонал».`,
          action: 'Удалить из клуба',
          danger: true,
        }))
      if (!isWanted) return undefined
      await changedRows(backendClient.from('clan_members').delete().eq('clan_id', clubId).eq('player_id', id))
      return id
    },
    {
      done: (id) => id && ['Игрок удалён из клуба', '', offerBack(id)],
      failed: 'Ошибка при удалении',
    },
  )
}

/*
 * Adds players to a club and removes them. Removal runs from a question, asked only when something
 * would be lost for good, through the delete to a notice that offers to bring the person back. The
 * cached list of members is changed by the same id that the delete uses.
 */
import { useCallback } from 'react'
import { type ClubMember, clubMembersQuery } from '@/club/members.ts'
import { returnMembers } from '@/club/removed-members.ts'
import { CLUB_ROLE_LABELS, type ClubRole } from '@/club/roles.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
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

/**
 * What a removal needs to know of a member; an entry of the roster fits as it is.
 */
interface Removed {
  id: string
  name: string
  role: ClubRole
  isFamily: boolean
}

/** What ends with somebody's place in the club and doesn't come back with it. */
function tellLoss({ role, isFamily }: Removed) {
  if (role !== 'member')
    return `Вместе с местом в клубе закончится роль «${CLUB_ROLE_LABELS[role]}»: турниры и контакты клуба закроются. Вернуть роль можно будет под «Персонал».${role === 'admin' ? ' Если он подключал бота клуба, смените и его токен.' : ''}`
  // False for a plain member outside the family, which tells the caller that there is nothing to
  // ask.
  return (
    isFamily &&
    'Вместе с клубом он покинет и его семью. Вернуться в неё можно будет только по новому приглашению.'
  )
}

/** Takes somebody out of the club; his rating there, his account and his results stay. */
export function useRemoveMember(clubId: string) {
  const offerBack = useOfferBack((id: string) => returnMembers(clubId, [id]), {
    done: 'Игрок снова в клубе',
    failed: 'Не удалось вернуть игрока',
  })
  const [remove] = useWrite(
    async (removed: Removed) => {
      const { id } = removed
      // Both conditions are needed: the player alone would match his places in other clubs too.
      // The message covers a row that is already gone as well as missing rights.
      await changedRows(
        backendClient.from('clan_members').delete().eq('clan_id', clubId).eq('player_id', id),
        `${removed.name}: его уже удалили, или на это нет прав`,
      )
      // Handed on so that the notice can name the person and offer his id for the way back.
      return removed
    },
    {
      isUndoable: true,
      done: ({ id, name }) => [
        'Игрок удалён из клуба',
        `${name}. Контакты, которые записал клуб, удалятся через неделю`,
        offerBack(id),
      ],
      failed: 'Ошибка при удалении',
      // Describes the list as it will be, without the removed id, under the same key that the
      // roster reads.
      expected: ({ id }) => [
        expectChange<ClubMember[]>(clubMembersQuery(clubId).queryKey, (members) =>
          members.filter((member) => member.id !== id),
        ),
      ],
    },
  )
  return useCallback(
    async (removed: Removed) => {
      const loss = tellLoss(removed)
      const question = {
        title: `Удалить из клуба: ${removed.name}?`,
        action: 'Удалить из клуба',
        danger: true,
      }
      // With nothing to lose the removal starts without a question, as the notice can undo it.
      if (!loss || (await confirm({ ...question, text: loss }))) remove(removed)
    },
    [remove],
  )
}

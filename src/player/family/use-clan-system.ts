/*
 * Gathers the signed-in player's family and the operations on it for the components that show
 * them. The state comes from `useFamily`; nearly every operation goes through one writer, which
 * gets the request to send, the messages for success and failure and, where needed, the query keys
 * to reload. Changes to the member list are also described as an expected change to the cached
 * family, under the same key that `useFamily` reads. Notifications are sent after the change they
 * tell of, and their failure can't undo it.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '../own-player.ts'
import { CLAN_ROLES, type GivenClanRole } from './family.ts'
import {
  type Clan,
  type ClanInvitation,
  type Family,
  type FamilyMember,
  familyKey,
  useFamily,
} from './queries.ts'

export type ClanSettings = Pick<Clan, 'name' | 'description' | 'emblem_id' | 'seal_id'>

/** Whoever is concerned may be away; the change itself is stored by then. */
const tell = (kind: string, playerId: string, clanName: string) =>
  callFunction('send-clan-notification', { type: kind, player_id: playerId, clan_name: clanName }).catch(
    () => {},
  )

/** Names are given once, to clubs and families alike. */
async function withFreeName<T>(sent: Promise<T>): Promise<T> {
  try {
    return await sent
  } catch (error) {
    // `23505` is PostgreSQL's code for a broken unique constraint. Both codes become a refusal
    // with a readable message, while other errors pass on unchanged.
    if (['PT409', '23505'].includes((error as { code?: string }).code ?? ''))
      throw new Refused('Клан с таким названием уже существует')
    throw error
  }
}

/** The signed-in player's family, and what he may do in it. Each operation gives undefined when it failed. */
export function useClanSystem() {
  const { data: player } = useOwnPlayer()
  // Before the player is known the id is empty, which keeps the query disabled, so the defaults
  // below stand in until the family has been read.
  const family = useFamily(player?.id ?? '')
  const {
    clan: myClan = null,
    membership: myMembership = null,
    members = [],
    isHead = false,
    invitations = [],
  } = family.data ?? {}
  const write = useWriter()
  // A family is also a club, so its head now runs one.
  const reloads = [familyKey(player?.id ?? ''), USER_CLUB_KEY]

  const answer = (status: 'accepted' | 'declined', { id, clan }: ClanInvitation) =>
    write({
      name: `answer ${id}`,
      content: status,
      async send() {
        // The notification goes out only after the update has been awaited, and isn't awaited
        // itself, so a slow or failed one doesn't hold up the answer.
        await changedRows(backendClient.from('clan_invitations').update({ status }).eq('id', id))
        tell(`invitation_${status}`, player?.id ?? '', clan.name)
        return true
      },
      done: status === 'accepted' ? 'Вы вступили в клан!' : 'Приглашение отклонено',
      failed: status === 'accepted' ? 'Ошибка вступления в клан' : 'Ошибка отклонения приглашения',
      reloads,
    })

  // The list passed to `change` is the cached one, so `change` must return a new array instead of
  // altering what it gets.
  const expectMembers = (change: (members: FamilyMember[]) => FamilyMember[]) => [
    expectChange<Family>(familyKey(player?.id ?? ''), (family) => ({
      ...family,
      members: change(family.members),
    })),
  ]

  /** The player stays a member of the club that the family also is. */
  const leaveFamily = (playerId: string) =>
    unwrap(backendClient.rpc('leave_family', { p_clan_id: myClan?.id ?? '', p_player_id: playerId }))

  return {
    player,
    myClan,
    myMembership,
    members,
    isHead,
    pendingInvitations: invitations,
    /** Without those of families that he has left himself: they only let him come back. */
    newInvitations: invitations.filter(({ status }) => status === 'pending'),
    createClan: ({ name, description, emblem_id, seal_id }: ClanSettings) =>
      write({
        name: 'found a family',
        // The check for a taken name wraps the request inside `send`, so the writer meets the
        // refusal rather than the raw database error.
        send: () =>
          withFreeName(
            unwrap(
              backendClient.rpc('create_club', {
                p_name: name,
                p_description: description,
                p_emblem_id: emblem_id,
                p_seal_id: seal_id,
              }),
            ),
          ),
        done: 'Клан успешно создан!',
        failed: 'Ошибка создания клана',
        reloads,
      }),
    // Goes past the writer: the caller gets the promise itself and has to handle its rejection,
    // and no messages or reloads are set here.
    updateClan: (changes: Partial<ClanSettings>) =>
      withFreeName(
        changedRows(
          backendClient
            .from('clans')
            .update(changes)
            .eq('id', myClan?.id ?? ''),
        ),
      ),
    acceptInvitation: (invitation: ClanInvitation) => answer('accepted', invitation),
    declineInvitation: (invitation: ClanInvitation) => answer('declined', invitation),
    removeMember: ({ id, player_id, player }: FamilyMember) =>
      write({
        name: `family member ${id}`,
        content: 'out',
        // Leaving and being removed are the same call; only the player's id differs.
        send: () => leaveFamily(player_id),
        done: ['Игрок удалён из клана', player.name ?? ''],
        failed: 'Ошибка удаления члена клана',
        reloads,
        expected: expectMembers((all) => all.filter((member) => member.id !== id)),
      }),
    // Who has left the family meanwhile isn't brought back into it.
    updateMemberRole: ({ id, player, hierarchy_role: seen }: FamilyMember, hierarchy_role: GivenClanRole) =>
      write({
        name: `family member ${id}`,
        content: hierarchy_role,
        // The update matches only while the role is still the one shown. If the list says soldier
        // but he has become capo meanwhile, no row fits, and the message below is meant for that
        // case.
        send: () =>
          changedRows(
            backendClient
              .from('clan_members')
              .update({ hierarchy_role })
              .eq('id', id)
              .eq('hierarchy_role', seen),
            `${player.name}: его место в семье уже изменилось`,
          ),
        expected: expectMembers((all) =>
          all.map((member) => (member.id === id ? { ...member, hierarchy_role } : member)),
        ),
        done: ['Роль изменена', `${player.name}: ${CLAN_ROLES[hierarchy_role].name}`],
        failed: 'Ошибка изменения роли',
        reloads,
      }),
    leaveClan: () =>
      write({
        send: () => leaveFamily(player?.id ?? ''),
        done: 'Вы покинули клан',
        failed: 'Ошибка выхода из клана',
        reloads,
      }),
    invitePlayer: (playerId: string) =>
      write({
        name: `invite ${playerId}`,
        async send() {
          // Thrown inside `send` so that it fails like a refused request; past it, `myClan` is
          // known to be set for the calls below.
          if (!myClan) throw new Refused('Только Дон может приглашать игроков')
          await unwrap(backendClient.rpc('invite_to_clan', { p_clan_id: myClan.id, p_player_id: playerId }))
          tell('clan_invitation', playerId, myClan.name)
          return true
        },
        done: 'Приглашение отправлено!',
        failed: 'Ошибка отправки приглашения',
        reloads: [['invitable', playerId]],
      }),
    // The player's id serves only the reload: `['invitable', playerId]` is the beginning of the
    // key in `useInvitable`, which adds the clan.
    cancelInvitation: (id: string, playerId: string) =>
      write({
        send: () => changedRows(backendClient.from('clan_invitations').delete().eq('id', id)),
        done: 'Приглашение отменено',
        failed: 'Ошибка отмены приглашения',
        reloads: [['invitable', playerId]],
      }),
  }
}

export type ClanSystem = ReturnType<typeof useClanSystem>

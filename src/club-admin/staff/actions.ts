/*
 * Gives the staff page its list and the writes that add, re-role and remove people. All three
 * reload the list under clubStaffKey; the role change and the removal also describe the list they
 * expect, built by `expect`. Those two share `change`, which touches a row just while it is still
 * active and in the role that was on the screen.
 */
import { CLUB_ROLE_LABELS, defaultPermissions, type GivenRole } from '@/club/roles.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { clubStaffKey, type StaffMember, useStaffList } from './queries.ts'

const nameOf = ({ player }: StaffMember) => player?.name ?? 'Неизвестный'

/** The staff of a club, and what its owner may change about them. */
export function useClubStaff(clubId: string) {
  const list = useStaffList(clubId)
  const reloads = [clubStaffKey(clubId)]
  // Ties a change of the list to the key it is read under; a different key here would leave the
  // shown list as it was.
  const expect = (change: (staff: StaffMember[]) => StaffMember[]) => [
    expectChange(clubStaffKey(clubId), change),
  ]

  const [addStaffMember] = useWrite(
    async ({ id, name }: { id: string; name: string }, role: GivenRole) => {
      // The permissions are stored with the new row, taken from the role's defaults at this
      // moment.
      const permissions = defaultPermissions(role)
      await changedRows(
        backendClient.from('club_staff').insert({ clan_id: clubId, player_id: id, role, permissions }),
      )
      // The name is returned for the message in `done`, as the insert's own result is not used.
      return name
    },
    {
      done: (name) => ['Сотрудник добавлен', `${name}. Роль начнёт действовать, когда он согласится`],
      failed: 'Ошибка при добавлении сотрудника',
      reloads,
    },
  )
  /** Of somebody who works there in the role that was seen. */
  const change = (member: StaffMember, changes: { role: GivenRole } | { is_active: false }) =>
    changedRows(
      backendClient
        .from('club_staff')
        .update(changes)
        .eq('id', member.id)
        .eq('is_active', true)
        .eq('role', member.role),
      `${nameOf(member)}: его роль уже изменили. Проверьте список`,
    )
  const [updateStaffRole] = useWrite(
    async (member: StaffMember, role: GivenRole) => {
      // If the row was seen as admin but has meanwhile become member, the filter on the role
      // matches nothing, and changedRows has the message that asks to check the list. This keeps
      // one owner's tab from overwriting a newer decision.
      await change(member, { role })
      return `${nameOf(member)}: ${CLUB_ROLE_LABELS[role]}`
    },
    {
      done: (what) => ['Роль обновлена', what],
      failed: 'Ошибка при обновлении роли',
      reloads,
      // Replaces the one row with a copy instead of changing it in place, so the old object keeps
      // its former role for whoever still holds it.
      expected: ({ id }, role) =>
        expect((staff) => staff.map((member) => (member.id === id ? { ...member, role } : member))),
    },
  )
  const [removeStaffMember] = useWrite(
    async (member: StaffMember) => {
      // Removal keeps the row and marks it inactive; readStaff filters on `is_active`, so the
      // person drops out of the list.
      await change(member, { is_active: false })
      return nameOf(member)
    },
    {
      done: (name) => ['Сотрудник удалён', name],
      failed: 'Ошибка при удалении сотрудника',
      reloads,
      expected: ({ id }) => expect((staff) => staff.filter((member) => member.id !== id)),
    },
  )
  return { list, addStaffMember, updateStaffRole, removeStaffMember }
}

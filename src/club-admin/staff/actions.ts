import { defaultPermissions, type GivenRole, type Permissions } from '@/club/roles.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { clubStaffKey, useStaffList } from './queries.ts'

interface NewStaffMember {
  playerId: string
  role: GivenRole
  /** Without them, those that usually go with the role. */
  permissions?: Permissions
}

/** The staff of a club, and what its owner may change about them. */
export function useClubStaff(clubId: string) {
  const list = useStaffList(clubId)
  const reloads = [clubStaffKey(clubId)]

  const [addStaffMember, isAdding] = useWrite(
    ({ playerId, role, permissions = defaultPermissions(role) }: NewStaffMember) =>
      changedRows(
        backendClient.from('club_staff').insert({ clan_id: clubId, player_id: playerId, role, permissions }),
      ),
    {
      done: ['Сотрудник добавлен', 'Роль начнёт действовать, когда он согласится'],
      failed: 'Ошибка при добавлении сотрудника',
      reloads,
    },
  )
  const [updateStaffRole, isUpdating] = useWrite(
    (staffId: string, role: GivenRole) =>
      changedRows(backendClient.from('club_staff').update({ role }).eq('id', staffId)),
    { done: 'Роль обновлена', failed: 'Ошибка при обновлении роли', reloads },
  )
  const [removeStaffMember, isRemoving] = useWrite(
    (staffId: string) =>
      changedRows(backendClient.from('club_staff').update({ is_active: false }).eq('id', staffId)),
    { done: 'Сотрудник удалён', failed: 'Ошибка при удалении сотрудника', reloads },
  )
  return {
    list,
    addStaffMember,
    updateStaffRole,
    removeStaffMember,
    isBusy: isAdding || isUpdating || isRemoving,
  }
}

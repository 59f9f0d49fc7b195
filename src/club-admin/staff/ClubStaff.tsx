/*
 * Shows a club's staff with a count for each role present and, to the owner, the controls to add,
 * re-role and remove people. The list and the three writes come from useClubStaff; ClubStaff draws
 * a StaffRow for each person and builds the StaffMenu whose clicks call those writes. After a
 * successful change or removal the role the person had before goes to the token warning, which
 * speaks up just for a former admin. The dialog for adding people sits outside the query's states,
 * so it can be opened while the list is empty.
 */
import { Badge, Button, Group, Menu, Stack } from '@mantine/core'
import { Crown, UserMinus, UserPlus } from 'lucide-react'
import type { ReactNode } from 'react'
import {
  CLUB_ROLE_LABELS,
  CLUB_ROLES,
  type ClubRole,
  type GivenRole,
  PERMISSION_LABELS,
  type Permissions,
  ROLE_MARKS,
} from '@/club/roles.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { useOpenClub } from '../club-context.tsx'
import { AddStaffDialog } from './AddStaffDialog.tsx'
import { useClubStaff } from './actions.ts'
import type { StaffMember } from './queries.ts'
import { useTokenWarning } from './use-token-warning.ts'

/**
 * The Russian noun forms after 1, 2 and 5, handed to `counted`.
 */
const STAFF = ['сотрудник', 'сотрудника', 'сотрудников'] as const

/** Who runs the club; its owner names people, gives them other roles and lets them go. */
export default function ClubStaff() {
  // `isOwner` decides about the add button and the row menus here; others who can open the page
  // get the same list to read.
  const { club, isOwner } = useOpenClub()
  // The role and removal writes resolve to a value that the menu handlers test before warning, so
  // a write that gives nothing truthy raises no warning about the token.
  const { list, addStaffMember, updateStaffRole, removeStaffMember } = useClubStaff(club.id)
  // Called in the component body because it uses hooks itself; the function it gives back is free
  // to run later, inside the click handlers.
  const warnOfToken = useTokenWarning(club.id)
  const adding = useDialog('staff')
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Персонал клуба"
        caption={list.data && counted(list.data.length, STAFF)}
      >
        {isOwner && list.data && (
          <Button leftSection={<UserPlus size={18} />} onClick={() => adding.open()}>
            Добавить
          </Button>
        )}
      </SectionHeading>
      <QueryState
        query={list}
        waiting={<WaitingRows />}
        empty={<EmptyState title="Нет персонала" text="Добавьте сотрудников для управления клубом" />}
      >
        {(staff) => (
          <>
            <Group gap="sm">
              {CLUB_ROLES.map((role) => {
                // Counted from the loaded list, so an expected change to the list shows in the
                // badges as well.
                const count = staff.filter((member) => member.role === role).length
                // Roles nobody holds give false and leave no badge. The owner's own row never gets
                // a menu below, so he can't be demoted or removed from this page. The handlers
                // there pass `member.role` from the row as it was drawn, which is still the old
                // role after the write: an admin made a member is reported as admin.
                return count > 0 && <RoleBadge key={role} role={role} count={count} />
              })}
            </Group>
            <StillRowList rows={staff}>
              {(member, hasLeft) => (
                <StaffRow
                  key={member.id}
                  member={member}
                  hasLeft={hasLeft}
                  menu={
                    isOwner &&
                    member.role !== 'owner' && (
                      <StaffMenu
                        member={member}
                        onRole={async (role) =>
                          (await updateStaffRole(member, role)) && warnOfToken(member.role as ClubRole)
                        }
                        onRemove={async () =>
                          (await removeStaffMember(member)) && warnOfToken(member.role as ClubRole)
                        }
                      />
                    )
                  }
                />
              )}
            </StillRowList>
          </>
        )}
      </QueryState>
      <AddStaffDialog
        opened={adding.isOpen}
        onClose={adding.close}
        club={club}
        staff={list.data ?? []}
        onAdd={addStaffMember}
      />
    </Stack>
  )
}

/**
 * Serves both the summary and the single rows: with a count the badge is larger and ends in the
 * number, without one it shows the label alone.
 */
function RoleBadge({ role, count }: { role: ClubRole; count?: number }) {
  const { icon: Icon, color } = ROLE_MARKS[role]
  return (
    <Badge color={color} leftSection={<Icon size={13} aria-hidden />} size={count ? 'lg' : 'md'}>
      {CLUB_ROLE_LABELS[role]} {count}
    </Badge>
  )
}

/**
 * `menu` may be false, for viewers who are not the owner and for the owner's row. `hasLeft` comes
 * from StillRowList and is passed on to Row.
 */
function StaffRow({ member, menu, hasLeft }: { member: StaffMember; menu: ReactNode; hasLeft: boolean }) {
  const { player, role, permissions, accepted_at } = member
  // Goes through PERMISSION_LABELS rather than the stored object, so the badges keep one order and
  // a stored key without a label is ignored. Null permissions give an empty list.
  const granted = Object.entries(PERMISSION_LABELS).filter(
    ([name]) => (permissions as Partial<Permissions>)?.[name as keyof Permissions],
  )
  return (
    <Row
      leading={<PlayerAvatar player={player} />}
      title={
        <>
          {player?.name ?? 'Неизвестный'}{' '}
          {role === 'owner' && <Crown size={16} color="var(--warning)" aria-hidden />}
        </>
      }
      caption={
        <>
          <RoleBadge role={role} />
          {!accepted_at && (
            <Badge variant="default" color="gray">
              Ждёт согласия
            </Badge>
          )}
          {granted.map(([name, label]) => (
            <Badge key={name} variant="outline" color="gray" size="sm" visibleFrom="sm">
              {label}
            </Badge>
          ))}
        </>
      }
      actions={menu}
      hasLeft={hasLeft}
    />
  )
}

/**
 * The menu knows nothing of the backend: it reports a chosen role or a removal, and ClubStaff
 * turns that into writes.
 */
interface StaffMenuProps {
  member: StaffMember
  onRole: (role: GivenRole) => void
  onRemove: () => void
}

/**
 * The order here is the order in the menu. `owner` is not among them, since GivenRole leaves it
 * out, so ownership can't be handed over this way.
 */
const OFFERED: [GivenRole, string][] = [
  ['admin', 'Админ'],
  ['vovivudu', 'Директор'],
  ['member', 'Участник'],
]

/**
 * The role the person already has is disabled, which spares a write that would change nothing.
 * Removal starts at once on the click, with no question asked in this component.
 */
const StaffMenu = ({ member, onRole, onRemove }: StaffMenuProps) => (
  <RowMenu name={member.player?.name ?? ''}>
    {OFFERED.map(([role, label]) => {
      const { icon: Icon } = ROLE_MARKS[role]
      return (
        <Menu.Item
          key={role}
          leftSection={<Icon size={18} />}
          disabled={member.role === role}
          onClick={() => onRole(role)}
        >
          {label}
        </Menu.Item>
      )
    })}
    <Menu.Divider />
    <Menu.Item color="danger" leftSection={<UserMinus size={18} />} onClick={onRemove}>
      Удалить
    </Menu.Item>
  </RowMenu>
)

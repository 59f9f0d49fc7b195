/*
 * Lets a club's owner pick a role and then a member to be given it. The dialog hands its props on
 * to MemberChoice, which keeps the chosen role, searches the club's members without the present
 * staff, and reports the pick through `onAdd` before closing. When the search has nobody to show,
 * InviteFirst offers the club's address to send instead, because a person has to be a member
 * before being put on the staff.
 */
import { Button, Stack, Text } from '@mantine/core'
import { Link, UserSearch } from 'lucide-react'
import { getClubPageAddress } from '@/club/club-address.ts'
import { CLUB_ROLE_LABELS, type GivenRole } from '@/club/roles.ts'
import { shareText } from '@/core/device/share-text.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { PeopleSearch } from '@/player/search/PeopleSearch.tsx'
import type { FoundPlayer } from '@/player/search/queries.ts'
import { describeClubName } from '@/player/search/recognition.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import type { Club } from '../club-context.tsx'
import type { StaffMember } from './queries.ts'

/**
 * The dialog writes nothing itself: `opened` belongs to the caller, and so does the saving behind
 * `onAdd`.
 */
interface AddStaffDialogProps {
  opened: boolean
  onClose: () => void
  club: Club
  /** The present staff, who are left out of the search. */
  staff: StaffMember[]
  /**
   * Called once for a pick, right before `onClose`. Its result is not awaited, so the dialog
   * closes without waiting for the write, and success or failure has to be told elsewhere.
   */
  onAdd: (player: FoundPlayer, role: GivenRole) => void
}

/** Role and person, out of the club's members. */
export const AddStaffDialog = ({ opened, onClose, ...choice }: AddStaffDialogProps) => (
  <Modal opened={opened} onClose={onClose} title="Добавить сотрудника" size="lg">
    <MemberChoice {...choice} onClose={onClose} />
  </Modal>
)

/**
 * The Record type demands a text for each role that can be given, so a role added to GivenRole
 * fails to compile until it is described here.
 */
const RIGHTS: Record<GivenRole, string> = {
  vovivudu: 'Ведёт все турниры клуба и создаёт новые. Видит контакты участников и финансы клуба.',
  admin:
    'Может всё, что директор, а ещё меняет и удаляет чужие турниры, ведёт список участников и видит персонал.',
  member: 'Значится в персонале, но панель клуба ему не открывается.',
}

/**
 * The choices follow the order of the keys in RIGHTS: vovivudu, admin, member. Reordering that
 * object reorders the buttons.
 */
const ROLES = (Object.keys(RIGHTS) as GivenRole[]).map((value) => ({ value, label: CLUB_ROLE_LABELS[value] }))

/**
 * Staff whose `player` is null have no id to exclude, so the flatMap below skips them. A found
 * person with neither an account nor a contact is listed, but with the button disabled, as there
 * is nothing to recognise him by when he signs in.
 */
function MemberChoice({ club, staff, onAdd, onClose }: Omit<AddStaffDialogProps, 'opened'>) {
  // Starts with vovivudu; the text under the choices follows the selected role.
  const [role, setRole] = useLasting<GivenRole>('role', 'vovivudu')
  const add = (player: FoundPlayer) => {
    // Takes the role selected at the moment of the click, so changing it after the search but
    // before the click still counts.
    onAdd(player, role)
    onClose()
  }
  return (
    <Stack gap="md">
      <div>
        <Text c="dimmed" mb="sm">
          Выбор из членов клуба. Кто ещё не входил, увидит приглашение, когда войдёт.
        </Text>
        <Choices label="Роль" options={ROLES} value={role} onChange={setRole} />
        <Text size="sm" c="dimmed" mt="sm">
          {RIGHTS[role]}
        </Text>
      </div>
      <PeopleSearch
        label="Поиск участника клуба"
        among={{ clubId: club.id, without: staff.flatMap(({ player }) => player?.id ?? []) }}
        nobody={<InviteFirst club={club} title="В клубе пока нет других участников" />}
        notFound={<InviteFirst club={club} title="Среди участников клуба его нет" />}
      >
        {(found) => (
          <RowList rows={found}>
            {(player) => (
              <Row
                key={player.id}
                leading={<PlayerAvatar player={player} />}
                title={player.name}
                caption={[describeClubName(player.club_name), describeReach(player)]
                  .filter(Boolean)
                  .join(' · ')}
                actions={
                  <Button
                    variant="default"
                    disabled={!(player.has_account || player.contact)}
                    onClick={() => add(player)}
                  >
                    Назначить
                  </Button>
                }
              />
            )}
          </RowList>
        )}
      </PeopleSearch>
    </Stack>
  )
}

/** Staff are members: who is none yet gets the club's address. */
function InviteFirst({ club, title }: { club: Club; title: string }) {
  // `location` is the browser's global one, not a router hook, so the address is worked out for
  // the page that is open at render.
  const address = getClubPageAddress(club, location)
  return (
    <EmptyState
      icon={UserSearch}
      title={title}
      text="Сначала ему нужно вступить в клуб. Отправьте ссылку: он войдёт по ней и появится в этом списке."
    >
      <Button
        leftSection={<Link size={18} />}
        onClick={() => shareText(address, { title: club.name, done: 'Ссылка скопирована' })}
      >
        Отправить ссылку
      </Button>
      <Text size="sm" c="dimmed" style={{ overflowWrap: 'anywhere' }}>
        {address}
      </Text>
    </EmptyState>
  )
}

/** Tells whether, and by which contact, the backend will recognise the person when he signs in. */
function describeReach({ has_account, contact }: FoundPlayer) {
  // The contact may be missing for somebody with an account; the caption filters empty parts out,
  // so no stray separator is left.
  if (has_account) return contact
  // Without an account the contact decides: if there is one it is shown after «Ещё не входил»,
  // otherwise the text says it is missing, which matches the disabled button in the row.
  return contact ? `Ещё не входил · ${contact}` : 'Ещё не входил, и его контактов нет'
}

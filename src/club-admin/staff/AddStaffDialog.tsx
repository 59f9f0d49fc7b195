import { Button, Modal, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { CLUB_ROLE_LABELS, type GivenRole } from '@/club/roles.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { PeopleSearch } from '@/player/search/PeopleSearch.tsx'
import type { FoundPlayer } from '@/player/search/queries.ts'
import { Choices } from '@/ui/Choices.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState } from '@/ui/States.tsx'
import type { StaffMember } from './queries.ts'

interface AddStaffDialogProps {
  opened: boolean
  onClose: () => void
  clubId: string
  /** Who is on it already. */
  staff: StaffMember[]
  isBusy: boolean
  onAdd: (member: { playerId: string; role: GivenRole }) => Promise<unknown>
}

/** Role and person, out of the club's members. */
export const AddStaffDialog = ({ opened, onClose, ...choice }: AddStaffDialogProps) => (
  <Modal opened={opened} onClose={onClose} title="Добавить сотрудника" size="lg">
    <MemberChoice {...choice} onClose={onClose} />
  </Modal>
)

const RIGHTS: Record<GivenRole, string> = {
  vovivudu: 'Ведёт турниры, игроков и рейтинг клуба.',
  admin: 'Может всё, что директор, и видит персонал клуба.',
  member: 'Значится в персонале, но панель клуба ему не открывается.',
}

const ROLES = (Object.keys(RIGHTS) as GivenRole[]).map((value) => ({ value, label: CLUB_ROLE_LABELS[value] }))

function MemberChoice({ clubId, staff, isBusy, onAdd, onClose }: Omit<AddStaffDialogProps, 'opened'>) {
  const [role, setRole] = useState<GivenRole>('vovivudu')
  const add = async (playerId: string) => {
    if (await onAdd({ playerId, role })) onClose()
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
        among={{ clubId, without: staff.flatMap(({ player }) => player?.id ?? []) }}
        nobody={
          <EmptyState
            title="В клубе пока нет других участников"
            text="Сначала добавьте человека в разделе «Игроки»"
          />
        }
      >
        {(found) => (
          <RowList rows={found}>
            {(player) => (
              <Row
                key={player.id}
                leading={<PlayerAvatar player={player} letter />}
                title={player.name}
                caption={describeReach(player)}
                actions={
                  <Button
                    variant="default"
                    disabled={isBusy || !(player.has_account || player.contact)}
                    onClick={() => add(player.id)}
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

/** By what the backend will know him when he comes. */
function describeReach({ has_account, contact }: FoundPlayer) {
  if (has_account) return contact
  return contact ? `Ещё не входил · ${contact}` : 'Ещё не входил, и его контактов нет'
}

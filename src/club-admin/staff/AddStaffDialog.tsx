import { Button, Modal, Stack, Text } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Choices } from '@/ui/Choices.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { useStaffCandidates } from './queries.ts'
import { CLUB_ROLE_LABELS, type GivenRole } from './roles.ts'

interface AddStaffDialogProps {
  opened: boolean
  onClose: () => void
  clubId: string
  isBusy: boolean
  onAdd: (member: { playerId: string; role: GivenRole }) => Promise<unknown>
}

const TYPING_MS = 200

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

function MemberChoice({ clubId, isBusy, onAdd, onClose }: Omit<AddStaffDialogProps, 'opened'>) {
  const [role, setRole] = useState<GivenRole>('vovivudu')
  const [typed, setTyped] = useState('')
  const [sought] = useDebouncedValue(typed, TYPING_MS)
  const members = useStaffCandidates(clubId, sought)
  const add = async (playerId: string) => {
    if (await onAdd({ playerId, role })) onClose()
  }
  return (
    <Stack gap="md">
      <div>
        <Text c="dimmed" mb="sm">
          Выбор из членов клуба
        </Text>
        <Choices label="Роль" options={ROLES} value={role} onChange={setRole} />
        <Text size="sm" c="dimmed" mt="sm">
          {RIGHTS[role]}
        </Text>
      </div>
      <SearchField label="Поиск участника клуба" value={typed} onChange={setTyped} isFirst />
      <QueryState
        query={members}
        waiting={<WaitingRows count={4} />}
        empty={
          <EmptyState
            title={sought ? 'Никто не найден' : 'В клубе пока нет других участников'}
            text={sought ? undefined : 'Сначала добавьте человека в разделе «Игроки»'}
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
                actions={
                  <Button variant="default" disabled={isBusy} onClick={() => add(player.id)}>
                    Назначить
                  </Button>
                }
              />
            )}
          </RowList>
        )}
      </QueryState>
    </Stack>
  )
}

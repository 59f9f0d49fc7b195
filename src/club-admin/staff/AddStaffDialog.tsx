import { SegmentedControl, Stack, Text } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { useState } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { EditorDialog } from '@/ui/EditorDialog.tsx'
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
  onAdd: (member: { playerId: string; role: GivenRole }) => Promise<unknown>
}

const TYPING_MS = 200

export const AddStaffDialog = ({ opened, onClose, ...choice }: AddStaffDialogProps) => (
  <EditorDialog opened={opened} onClose={onClose} title="Добавить сотрудника" text="Выбор из членов клуба">
    <MemberChoice {...choice} onClose={onClose} />
  </EditorDialog>
)

const ROLES: GivenRole[] = ['vovivudu', 'admin', 'member']

function MemberChoice({ clubId, onAdd, onClose }: Omit<AddStaffDialogProps, 'opened'>) {
  const [role, setRole] = useState<GivenRole>('vovivudu')
  const [typed, setTyped] = useState('')
  const [sought] = useDebouncedValue(typed, TYPING_MS)
  const members = useStaffCandidates(clubId, sought)
  const add = async (playerId: string) => {
    if (await onAdd({ playerId, role })) onClose()
  }
  return (
    <Stack gap="md">
      <SegmentedControl
        aria-label="Роль"
        data={ROLES.map((value) => ({ value, label: CLUB_ROLE_LABELS[value] }))}
        value={role}
        onChange={setRole}
      />
      <Text size="sm" c="dimmed">
        {RIGHTS[role]}
      </Text>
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
                onClick={() => add(player.id)}
              />
            )}
          </RowList>
        )}
      </QueryState>
    </Stack>
  )
}

const RIGHTS: Record<GivenRole, string> = {
  vovivudu: 'Ведёт турниры, игроков и рейтинг клуба.',
  admin: 'Может всё, что директор, и видит состав персонала.',
  member: 'Значится в персонале, но панель клуба ему не открывается.',
}

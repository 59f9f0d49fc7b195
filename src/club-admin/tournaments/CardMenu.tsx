import { ActionIcon, Menu } from '@mantine/core'
import { Archive, Copy, EllipsisVertical, Pencil, Play, Trash2 } from 'lucide-react'
import { isFinished, isLive } from '@/tournament/record/statuses.ts'
import { confirm } from '@/ui/confirm.tsx'
import { useOpenClub } from '../club-context.tsx'
import type { ClubTournament } from '../queries.ts'
import { useCardActions } from './actions.ts'

export interface CardMenuProps {
  tournament: ClubTournament
  onManage: () => void
  onEdit: () => void
  onClone: () => void
  onDelete: () => Promise<unknown>
}

/** What is rarely done to a tournament, each thing only while it makes sense. */
export function CardMenu({ tournament, onManage, onEdit, onClone, onDelete }: CardMenuProps) {
  const { name, status } = tournament
  const { archive } = useCardActions(useOpenClub().club.id, tournament)
  const isDone = isFinished(status)
  const isFree = !isLive(status) && !isDone
  const askToArchive = async () => {
    const text = `Турнир "${name}" будет перемещён в архив.`
    if (await confirm({ title: 'В архив?', text, action: 'В архив' })) archive()
  }
  const askToDelete = async () => {
    const text = `Турнир "${name}" будет удалён навсегда.`
    if (await confirm({ title: 'Удалить турнир?', text, action: 'Удалить', danger: true })) onDelete()
  }
  return (
    <Menu position="bottom-end">
      <Menu.Target>
        <ActionIcon aria-label={`Действия: ${name}`}>
          <EllipsisVertical size={20} />
        </ActionIcon>
      </Menu.Target>
      <Menu.Dropdown>
        <Menu.Item leftSection={<Play size={16} />} onClick={onManage}>
          Управление
        </Menu.Item>
        {isFree && (
          <Menu.Item leftSection={<Pencil size={16} />} onClick={onEdit}>
            Редактировать
          </Menu.Item>
        )}
        <Menu.Item leftSection={<Copy size={16} />} onClick={onClone}>
          Копировать
        </Menu.Item>
        {isDone && !tournament.is_archived && (
          <Menu.Item leftSection={<Archive size={16} />} onClick={askToArchive}>
            В архив
          </Menu.Item>
        )}
        {isFree && (
          <Menu.Item color="danger" leftSection={<Trash2 size={16} />} onClick={askToDelete}>
            Удалить
          </Menu.Item>
        )}
      </Menu.Dropdown>
    </Menu>
  )
}

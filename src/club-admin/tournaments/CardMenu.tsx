/*
 * The menu of a tournament card, for what its buttons leave out. Archiving, deleting and taking
 * back a start first wait for an answer and then write through useCardActions. Editing and copying
 * are handed to the list by callback, and the menu shows itself busy until the promise settles.
 */
import { Menu } from '@mantine/core'
import { Archive, ArchiveRestore, Copy, Pencil, Play, Trash2, Undo2 } from 'lucide-react'
import { useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { confirmRemoval } from '@/tournament/record/confirm-removal.tsx'
import { confirmStartBack } from '@/tournament/record/confirm-start.tsx'
import { isEarly } from '@/tournament/record/play-order.ts'
import { isFinished } from '@/tournament/record/statuses.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { useOpenClub } from '../club-context.tsx'
import type { ClubTournament } from '../queries.ts'
import { useCardActions } from './actions.ts'

export interface CardMenuProps {
  tournament: ClubTournament
  onManage: () => void
  /** These are done when the editor opens, which has to read the tournament first. */
  onEdit: () => Promise<void>
  onClone: () => Promise<void>
}

/** What is rarely done to a tournament, each thing only while it makes sense. */
export function CardMenu({ tournament, onManage, onEdit, onClone }: CardMenuProps) {
  const { name, status } = tournament
  const { archive, restore, remove, takeStep } = useCardActions(useOpenClub().club.id, tournament)
  const isDone = isFinished(status)
  const [isOpening, setIsOpening] = useState(false)
  // Shared by editing and copying. The busy mark is cleared only after the promise resolves, so
  // the callback has to deal with its own failures; the list's edit does so by catching them and
  // showing a toast.
  const openEditor = async (open: () => Promise<void>) => {
    setIsOpening(true)
    await open()
    setIsOpening(false)
  }
  const askToArchive = async () => {
    const text = `Турнир "${name}" будет перемещён в архив.`
    // Archive takes no argument: the hook is already bound to this tournament's id.
    if (await confirm({ title: 'В архив?', text, action: 'В архив' })) archive()
  }
  const askToTakeBack = async () => {
    if (await confirmStartBack(tournament)) takeStep(tournament, 'takeStartBack')
  }
  const askToDelete = async () => {
    const removal = await confirmRemoval(tournament)
    // An empty answer means that nothing is deleted. Otherwise the answer itself is passed on, as
    // the deletion needs it together with the row that was asked about.
    if (removal) remove(tournament, removal)
  }
  // A tournament that isn't finished can be edited and deleted. A finished one has to be archived
  // before deletion is offered: outside the archive it shows archiving, inside it restoring and
  // deleting. Copying and managing don't depend on the status.
  return (
    <RowMenu name={name} isBusy={isOpening}>
      <Menu.Item leftSection={<Play size={18} />} onClick={onManage}>
        Управление
      </Menu.Item>
      {isEarly(tournament, backendNow()) && (
        <Menu.Item leftSection={<Undo2 size={18} />} onClick={askToTakeBack}>
          Отменить старт
        </Menu.Item>
      )}
      {!isDone && (
        <Menu.Item leftSection={<Pencil size={18} />} onClick={() => openEditor(onEdit)}>
          Редактировать
        </Menu.Item>
      )}
      <Menu.Item leftSection={<Copy size={18} />} onClick={() => openEditor(onClone)}>
        Копировать
      </Menu.Item>
      {isDone && !tournament.is_archived && (
        <Menu.Item leftSection={<Archive size={18} />} onClick={askToArchive}>
          В архив
        </Menu.Item>
      )}
      {tournament.is_archived && (
        <Menu.Item leftSection={<ArchiveRestore size={18} />} onClick={restore}>
          Вернуть из архива
        </Menu.Item>
      )}
      {(!isDone || tournament.is_archived) && (
        <Menu.Item color="danger" leftSection={<Trash2 size={18} />} onClick={askToDelete}>
          Удалить
        </Menu.Item>
      )}
    </RowMenu>
  )
}

import { TextInput } from '@mantine/core'
import { useState } from 'react'
import { DialogForm } from '@/ui/DialogForm.tsx'
import { useStructureTemplateActions } from './actions.ts'
import type { StructureLevel } from './levels.ts'
import { describeSize, structureToStore } from './templates.ts'

interface SaveTemplateDialogProps {
  levels: StructureLevel[]
  /** The club that will own the template; null for the platform. */
  clanId: string | null
  onClose: () => void
}

/** Keeps a tournament's structure for other tournaments. */
export function SaveTemplateDialog({ levels, clanId, onClose }: SaveTemplateDialogProps) {
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const { save, isSaving } = useStructureTemplateActions()
  const submit = async () => {
    const structure = structureToStore({ name, description, levels, is_default: false })
    if (await save({ ...structure, clan_id: clanId })) onClose()
  }
  return (
    <DialogForm
      action="Сохранить"
      onSubmit={submit}
      onCancel={onClose}
      isBusy={isSaving}
      isBlocked={!name.trim() || !levels.length}
    >
      <TextInput
        label="Название шаблона"
        withAsterisk
        data-autofocus
        placeholder="Например: Вечерний турнир"
        value={name}
        onChange={(event) => setName(event.currentTarget.value)}
      />
      <TextInput
        label="Описание"
        placeholder="Краткое описание структуры"
        value={description}
        onChange={(event) => setDescription(event.currentTarget.value)}
      />
      <p>{levels.length ? `Будет сохранено: ${describeSize(levels)}` : 'Нет уровней для сохранения'}</p>
    </DialogForm>
  )
}

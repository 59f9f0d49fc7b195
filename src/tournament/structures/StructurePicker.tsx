import { useState } from 'react'
import { DialogForm } from '@/ui/DialogForm.tsx'
import { EditorDialog } from '@/ui/EditorDialog.tsx'
import type { StructureTemplate } from './queries.ts'
import { StructureCards } from './StructureCards.tsx'
import { type StructureCard, structureCards } from './structure-choice.ts'

interface StructurePickerProps {
  opened: boolean
  onClose: () => void
  title?: string
  templates: readonly StructureTemplate[]
  onApply: (card: StructureCard) => void
  isBusy?: boolean
  onRemove?: (card: StructureCard) => void
}

/** A whole structure in place of the present one. */
export function StructurePicker({
  opened,
  onClose,
  title = 'Выбрать шаблон',
  templates,
  onApply,
  isBusy,
  onRemove,
}: StructurePickerProps) {
  const [chosenKey, setChosenKey] = useState<string>()
  const cards = structureCards(templates)
  const chosen = cards.find(({ key }) => key === chosenKey)
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      title={title}
      text="Выберите готовый шаблон структуры блайндов"
    >
      <DialogForm
        action="Применить"
        onCancel={onClose}
        isBusy={isBusy}
        isBlocked={!chosen?.levels.length}
        onSubmit={() => chosen && onApply(chosen)}
      >
        <StructureCards
          cards={cards}
          chosenKey={chosenKey}
          onChoose={({ key }) => setChosenKey(key)}
          onRemove={onRemove}
        />
      </DialogForm>
    </EditorDialog>
  )
}

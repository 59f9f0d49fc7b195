/*
 * Turns the structure templates into cards and lets one be picked in a dialog. The form stores
 * nothing but the key of the picked card; the card is looked up by that key on each render and
 * once more on submit, where it goes to onApply. The form stays blocked while the key finds no
 * card, or finds one without levels.
 */
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import type { StructureTemplate } from './queries.ts'
import { StructureCards } from './StructureCards.tsx'
import { type StructureCard, structureCards } from './structure-cards.ts'

interface StructurePickerProps {
  opened: boolean
  onClose: () => void
  templates: readonly StructureTemplate[]
  onApply: (card: StructureCard) => unknown
  onRemove?: (card: StructureCard) => void
}

/** A whole structure in place of the present one. */
export function StructurePicker({ opened, onClose, templates, onApply, onRemove }: StructurePickerProps) {
  const cards = structureCards(templates)
  const form = useSubmitForm({
    stored: { key: '' },
    isFleeting: true,
    submit: async (_, { key }) => {
      const card = cards.find((one) => one.key === key)
      // A key without a card ends the submit quietly. onApply is awaited, so the form stays busy
      // until a promise from it settles.
      if (card) await onApply(card)
    },
  })
  const chosen = cards.find(({ key }) => key === form.values.key)
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      title="Выбрать шаблон"
      text="Выберите готовый шаблон структуры блайндов"
    >
      <SubmitForm form={form} action="Применить" onCancel={onClose} isBlocked={!chosen?.levels.length}>
        <StructureCards
          cards={cards}
          chosenKey={form.values.key}
          onChoose={({ key }) => form.set({ key })}
          onRemove={onRemove}
        />
      </SubmitForm>
    </EditorDialog>
  )
}

/*
 * Edits one row of the blind structure in a small form and hands the changed row to the caller. It
 * uses the same form hook as the dialog around it, but its submit only calls `onSave`, so the
 * change lives in the caller's list until the tournament itself is created.
 */
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import type { StructureLevel } from '@/tournament/structures/levels/levels.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'

/** What an empty duration stands for. */
const USUAL_SECONDS = 60

interface EditLevelProps {
  row: StructureLevel
  /**
   * Gets the whole row, with the `level` it came with, since no input here changes that. The
   * caller finds the row to replace by it.
   */
  onSave: (row: StructureLevel) => void
  onClose: () => void
}

/** Changes one level or break of a structure that isn't stored yet. */
export function EditLevel({ row, onSave, onClose }: EditLevelProps) {
  const form = useSubmitForm({
    of: row.key,
    stored: row,
    validate: {
      // Breaks have no blinds and always pass. For a level, 0 is refused, and so is 200 against a
      // big blind of 100; equal blinds are allowed.
      small_blind: (small, { is_break, big_blind }) =>
        is_break
          ? null
          : !small
            ? 'Укажите блайнд'
            : small > big_blind
              ? 'Малый блайнд больше большого'
              : null,
    },
    // `onSave` returns at once; `async` only gives the hook the promise it waits for.
    submit: async (_, changed) => onSave(changed),
    done: 'Уровень обновлён',
    onDone: onClose,
  })
  // The caption follows the typed value: 150 seconds read as 2 min 30 s. An emptied or zero
  // duration becomes 60 straight away, for breaks as well.
  const { is_break, duration } = form.values
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      {!is_break && (
        <FieldRow least="6rem">
          <WholeNumberInput label="Малый блайнд" hideControls {...form.field('small_blind')} />
          <WholeNumberInput label="Большой блайнд" hideControls {...form.field('big_blind')} />
          <WholeNumberInput label="Анте" hideControls {...form.field('ante')} />
        </FieldRow>
      )}
      <WholeNumberInput
        label="Длительность (секунды)"
        description={`= ${Math.floor(duration / 60)} мин ${duration % 60} сек`}
        inputWrapperOrder={['label', 'input', 'description', 'error']}
        value={duration}
        onChange={(typed) => form.set({ duration: typed || USUAL_SECONDS })}
      />
    </SubmitForm>
  )
}

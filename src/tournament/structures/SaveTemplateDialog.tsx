/*
 * Asks for a name and a description and stores the given levels under them as a structure
 * template. The form is blocked while the name is blank or there are no levels, and the line below
 * the fields says how much would be saved. The stored templates are listed for reloading after the
 * write, and onClose serves both cancelling and success.
 */
import { TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { storeStructureTemplate } from './actions.ts'
import type { StructureLevel } from './levels.ts'
import { structureTemplatesKey } from './queries.ts'
import { describeSize, structureToStore } from './templates.ts'

interface SaveTemplateDialogProps {
  levels: StructureLevel[]
  /** The club that will own the template; null for the platform. */
  clanId: string | null
  onClose: () => void
}

/** Keeps a tournament's structure for other tournaments. */
export function SaveTemplateDialog({ levels, clanId, onClose }: SaveTemplateDialogProps) {
  const form = useSubmitForm({
    stored: { name: '', description: '' },
    // The levels come from the props and not from the form, so just the two texts can be edited
    // here. A template saved this way is not marked as a default.
    submit: (_, texts) =>
      storeStructureTemplate({
        ...structureToStore({ ...texts, levels, is_default: false }),
        clan_id: clanId,
      }),
    reloads: [structureTemplatesKey],
    done: 'Структура сохранена',
    onDone: onClose,
  })
  return (
    <SubmitForm
      form={form}
      action="Сохранить"
      onCancel={onClose}
      isBlocked={!form.values.name.trim() || !levels.length}
    >
      <TextInput
        label="Название шаблона"
        withAsterisk
        data-autofocus
        placeholder="Например: Вечерний турнир"
        {...form.field('name')}
      />
      <TextInput label="Описание" placeholder="Краткое описание структуры" {...form.field('description')} />
      <p>{levels.length ? `Будет сохранено: ${describeSize(levels)}` : 'Нет уровней для сохранения'}</p>
    </SubmitForm>
  )
}

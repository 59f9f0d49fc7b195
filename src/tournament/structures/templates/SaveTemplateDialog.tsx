/*
 * Asks for a name and a description and stores the given levels as a new, non-default structure
 * template. The form holds just the two texts; the levels come from the props and are joined to
 * them on submit. A fault in the levels blocks the form and takes the place of the line that tells
 * what will be saved. The wording can be swapped as a whole through `texts`.
 */
import { TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { counted } from '@/ui/text/format.ts'
import { storeStructureTemplate } from '../actions.ts'
import { BREAKS, countedLevels, describeSize } from '../levels/level-texts.ts'
import { describeFault, type StructureLevel, totalLevels } from '../levels/levels.ts'
import { structureTemplatesKey } from '../queries.ts'
import { structureToStore } from './templates.ts'

interface SaveTemplateDialogProps {
  levels: StructureLevel[]
  /** The club that will own the template; null for the platform. */
  clubId: string | null
  onClose: () => void
  texts?: typeof TEMPLATE_TEXTS
}

const TEMPLATE_TEXTS = {
  example: 'Например: Вечерний турнир',
  description: 'Описание',
  size: describeSize,
}

/** In a club's own screen. */
export const CLUB_TEMPLATE_TEXTS: typeof TEMPLATE_TEXTS = {
  example: 'Например: Турбо структура',
  description: 'Описание (опционально)',
  // The first figure is the number of rows, breaks included, and the brackets split it into played
  // levels and breaks. The second and third word forms are equal because the Russian adjective is
  // the same after 2 and after 5.
  size(rows) {
    const { levels, breaks } = totalLevels(rows)
    const played = counted(levels, ['игровой', 'игровых', 'игровых'])
    return `${countedLevels(rows.length)} (${played}, ${counted(breaks, BREAKS)})`
  },
}

/** Keeps a tournament's structure for other tournaments. */
export function SaveTemplateDialog({
  levels,
  clubId,
  onClose,
  texts = TEMPLATE_TEXTS,
}: SaveTemplateDialogProps) {
  const form = useSubmitForm({
    stored: { name: '', description: '' },
    validate: { name: (name) => (name.trim() ? null : 'Введите название шаблона') },
    // `structureToStore` trims both texts and turns a blank description into null. This is why the
    // validation above tests the trimmed name: one made of spaces would be stored empty.
    submit: (_, typed, id) =>
      storeStructureTemplate({
        ...structureToStore({ ...typed, levels, is_default: false }),
        clan_id: clubId,
        id,
      }),
    reloads: [structureTemplatesKey],
    done: 'Шаблон сохранён',
    failed: 'Ошибка сохранения шаблона',
    onDone: onClose,
  })
  // An empty list gets its own message before `describeFault` is asked. Nothing in this dialog can
  // mend the levels, so a fault keeps saving blocked until other levels are passed in.
  const fault = levels.length ? describeFault(levels) : 'Нет уровней для сохранения'
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose} isBlocked={Boolean(fault)}>
      <TextInput
        label="Название шаблона"
        withAsterisk
        data-autofocus
        placeholder={texts.example}
        {...form.field('name')}
      />
      <TextInput
        label={texts.description}
        placeholder="Краткое описание структуры"
        {...form.field('description')}
      />
      <p>{fault ?? `Будет сохранено: ${texts.size(levels)}`}</p>
    </SubmitForm>
  )
}

import { Text } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/FieldRow.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatNumber } from '@/ui/format.ts'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import type { StoredResult } from '../queries.ts'
import { saveEditedResult } from './corrections.ts'

export function EditResult({ result, onClose }: { result: StoredResult; onClose: () => void }) {
  const before = result.elo_before ?? 0
  const form = useSubmitForm({
    stored: { position: result.position ?? 1, change: result.elo_change ?? 0 },
    validate: { position: (place) => (place >= 1 ? null : 'Место начинается с первого') },
    submit: (_, { position, change }) => saveEditedResult(result.id, position, change),
    done: ['Результат обновлен', 'Результат турнира успешно изменен'],
    failed: 'Не удалось изменить результат',
    onDone: onClose,
  })
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      <FieldRow>
        <WholeNumberInput label="Место в турнире" min={1} data-autofocus {...form.field('position')} />
        <WholeNumberInput label="Изменение рейтинга" allowNegative {...form.field('change')} />
      </FieldRow>
      <Figures
        items={[
          ['Рейтинг до', formatNumber(before)],
          ['Рейтинг после', formatNumber(before + form.values.change)],
        ]}
      />
      <Text size="sm" c="dimmed">
        Изменится один результат и рейтинг одного игрока: он сразу посчитается заново из всех его результатов.
      </Text>
    </SubmitForm>
  )
}

/*
 * Keeps the account's own list of spoken warnings, with a form that adds one and a button on each
 * row that removes one. The form and the list meet only through the query cache: after a
 * successful add, the form names the intervals key to be read again, and the new row arrives with
 * that reading. The key is built from the signed-in user, so the list belongs to the account and
 * not to a tournament.
 */
import { ActionIcon, Text, TextInput } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useAuth } from '@/core/session/session.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { wholeMinutes } from '../../../structures/levels/levels.ts'
import { addInterval, type OwnWarning, useIntervalRemoval } from '../actions.ts'
import { intervalsKey, useVoiceTimeIntervals } from '../queries.ts'

/**
 * Serves both as the first content of the form and as what it returns to after an add. It is
 * spread into a fresh object each time, so the form never holds this shared constant itself.
 */
const EMPTY: OwnWarning = { seconds: 180, message: '' }
const UNFIT = 'Заполните все поля корректно'

/** What the account wants to hear at moments of its own before a level ends. */
export function OwnWarnings() {
  const { user } = useAuth()
  const intervals = useVoiceTimeIntervals()
  const remove = useIntervalRemoval()
  const form = useSubmitForm({
    stored: { ...EMPTY },
    afterwards: { ...EMPTY },
    validate: {
      // Zero and negative numbers are refused, so 1 is the smallest whole number that passes.
      seconds: (seconds) => (seconds > 0 ? null : UNFIT),
      // A message of spaces alone counts as empty. The trim serves this test only and does not
      // change the text in the field.
      message: (message) => (message.trim() ? null : UNFIT),
    },
    submit: (_, warning, id) => addInterval(warning, id),
    reloads: [intervalsKey(user?.id)],
    done: 'Интервал добавлен',
    failed: 'Ошибка добавления интервала',
  })
  // Titles split the stored seconds in two: 150 shows a remainder of 150 % 60 = 30 after its
  // minutes.
  return (
    <Card title="Дополнительные временные интервалы">
      <SubmitForm form={form} action="Добавить">
        <FieldRow>
          <WholeNumberInput label="Время (секунды)" placeholder="180" {...form.field('seconds')} />
          <TextInput
            label="Сообщение"
            placeholder="Внимание! До окончания уровня осталось 3 минуты."
            {...form.field('message')}
          />
        </FieldRow>
      </SubmitForm>
      <QueryState
        query={intervals}
        empty={
          <Text c="dimmed">
            Своих предупреждений пока нет. Добавьте время и текст, и часы скажут его в каждом уровне.
          </Text>
        }
      >
        {(rows) => (
          <StillRowList rows={rows}>
            {(interval, hasLeft) => (
              <Row
                key={interval.id}
                hasLeft={hasLeft}
                title={`${wholeMinutes(interval.seconds)}мин ${interval.seconds % 60}сек`}
                caption={interval.message}
                actions={
                  <ActionIcon aria-label={`Удалить «${interval.message}»`} onClick={() => remove(interval)}>
                    <Trash2 size={18} />
                  </ActionIcon>
                }
              />
            )}
          </StillRowList>
        )}
      </QueryState>
    </Card>
  )
}

import { ActionIcon, Button, Text, TextInput } from '@mantine/core'
import { Plus, Trash2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { wholeMinutes } from '../../../structures/levels/levels.ts'
import { useIntervalActions } from '../actions.ts'
import { useVoiceTimeIntervals } from '../queries.ts'
import classes from './OwnWarnings.module.css'

const USUAL_SECONDS = 180

/** What the account wants to hear at moments of its own before a level ends. */
export function OwnWarnings() {
  const intervals = useVoiceTimeIntervals()
  const { add, remove, isBusy } = useIntervalActions()
  const [seconds, setSeconds] = useState(USUAL_SECONDS)
  const [message, setMessage] = useState('')

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (!(await add(seconds, message))) return
    setSeconds(USUAL_SECONDS)
    setMessage('')
  }

  return (
    <Card title="Дополнительные временные интервалы">
      <form className={classes.form} onSubmit={submit}>
        <WholeNumberInput
          label="Время (секунды)"
          placeholder="180"
          value={seconds}
          onChange={(typed) => setSeconds(typed)}
        />
        <TextInput
          label="Сообщение"
          placeholder="Внимание! До окончания уровня осталось 3 минуты."
          value={message}
          onChange={(event) => setMessage(event.currentTarget.value)}
        />
        <Button type="submit" leftSection={<Plus size={18} />} disabled={isBusy}>
          Добавить
        </Button>
      </form>
      <QueryState
        query={intervals}
        empty={
          <Text c="dimmed">
            Своих предупреждений пока нет. Добавьте время и текст, и часы скажут его в каждом уровне.
          </Text>
        }
      >
        {(rows) => (
          <RowList rows={rows}>
            {({ id, seconds, message }) => (
              <Row
                key={id}
                title={`${wholeMinutes(seconds)}мин ${seconds % 60}сек`}
                caption={message}
                actions={
                  <ActionIcon
                    aria-label={`Удалить «${message}»`}
                    disabled={isBusy}
                    onClick={() => remove(id)}
                  >
                    <Trash2 size={18} />
                  </ActionIcon>
                }
              />
            )}
          </RowList>
        )}
      </QueryState>
    </Card>
  )
}

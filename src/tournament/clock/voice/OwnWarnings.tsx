/*
 * Lets a person add and delete warnings of their own, each a number of seconds and a text. The
 * form keeps its draft in local state and hands it to add, while the list below is drawn from the
 * query of saved intervals. Both share isBusy, so neither adding nor deleting can be started by a
 * button while it is set.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core'
import { Plus, Trash2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { QueryState } from '@/ui/QueryState.tsx'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import { wholeMinutes } from '../../structures/levels.ts'
import { useIntervalActions } from './actions.ts'
import classes from './OwnWarnings.module.css'
import { useVoiceTimeIntervals } from './queries.ts'
import panel from './VoicePanel.module.css'

/**
 * Three minutes, the value that the form starts with and returns to after a successful add.
 */
const USUAL_SECONDS = 180

/** What the account wants to hear at moments of its own before a level ends. */
export function OwnWarnings() {
  const intervals = useVoiceTimeIntervals()
  const { add, remove, isBusy } = useIntervalActions()
  const [seconds, setSeconds] = useState(USUAL_SECONDS)
  const [message, setMessage] = useState('')

  // Also runs when Enter is pressed in a field, since it hangs on the form and not on the button.
  async function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // A falsy result leaves both fields as typed, so the person can try again without entering
    // them anew.
    if (!(await add(seconds, message))) return
    setSeconds(USUAL_SECONDS)
    setMessage('')
  }

  return (
    <section className={panel.card}>
      <h2>Дополнительные временные интервалы</h2>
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
          <p className={panel.quiet}>
            Своих предупреждений пока нет. Добавьте время и текст, и часы скажут его в каждом уровне.
          </p>
        }
      >
        {(rows) => (
          <ul className={classes.intervals}>
            {rows.map(({ id, seconds, message }) => (
              <li key={id}>
                <strong className="figures">
                  {wholeMinutes(seconds)}мин {seconds % 60}сек
                </strong>
                <span>{message}</span>
                <ActionIcon aria-label={`Удалить «${message}»`} disabled={isBusy} onClick={() => remove(id)}>
                  <Trash2 size={18} />
                </ActionIcon>
              </li>
            ))}
          </ul>
        )}
      </QueryState>
    </section>
  )
}

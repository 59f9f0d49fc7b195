import { Button, Stack, Textarea } from '@mantine/core'
import { ListPlus } from 'lucide-react'
import { useState } from 'react'
import { useAction } from '@/core/use-action.ts'
import classes from './RegisterByList.module.css'
import { canEnter, OUTCOME_TEXTS, planNames, type RegisterFormProps, toNewEntry } from './register-form.ts'
import { parseNameList } from './registration-lists.ts'

interface Line {
  name: string
  outcome: string
  tone: 'new' | 'left out' | 'entered'
}

/** Enters a pasted list of names, and shows for each line what will become of it and what has. */
export function RegisterByList(props: RegisterFormProps & { chips?: number }) {
  const { actions, chips, ignoresCase, onRegistered } = props
  const [text, setText] = useState('')
  const [result, setResult] = useState<Line[]>([])
  const planned = planNames(parseNameList(text), props)
  const toEnter = planned.filter(canEnter)
  const preview = planned.map(
    (line): Line => ({
      name: line.name,
      outcome: OUTCOME_TEXTS[line.outcome.kind],
      tone: canEnter(line) ? 'new' : 'left out',
    }),
  )

  const [register, isRegistering] = useAction(async () => {
    // Lines after the last free place are no errors: nobody tried them.
    const leftOut =
      planned.filter(({ outcome }) => outcome.kind !== 'tournament full').length - toEnter.length
    const people = toEnter.map((line) => ({ ...toNewEntry(line), chips }))
    const outcomes = await actions.register(
      people,
      {
        done(outcomes) {
          const refused = outcomes.filter(({ error }) => error).length
          return [
            'Массовая регистрация завершена',
            `Зарегистрировано: ${outcomes.length - refused}, Ошибок: ${refused + leftOut}`,
          ]
        },
        failed: 'Не удалось зарегистрировать игроков',
      },
      ignoresCase,
    )
    if (!outcomes) return
    const entered = new Map(toEnter.map((line, index) => [line, outcomes[index]?.error ?? null]))
    setResult(
      planned.map((line, index): Line => {
        const error = entered.get(line)
        return error === null
          ? { name: line.name, outcome: 'зарегистрирован', tone: 'entered' }
          : { name: line.name, outcome: error ?? preview[index]?.outcome ?? '', tone: 'left out' }
      }),
    )
    setText('')
    onRegistered()
  })

  const lines = text ? preview : result
  return (
    <Stack gap="sm">
      <Textarea
        label="Список игроков"
        description="Каждое имя с новой строки"
        placeholder={'Иван Петров\nАнна Котова\nСергей Волков'}
        rows={7}
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
      />
      {lines.length > 0 && (
        <ol className={classes.lines} aria-label={text ? 'Что будет зарегистрировано' : 'Итог регистрации'}>
          {lines.map(({ name, outcome, tone }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place in the list, and names repeat
            <li key={index} data-tone={tone}>
              <span>{name}</span>
              <span>{outcome}</span>
            </li>
          ))}
        </ol>
      )}
      <Button
        leftSection={<ListPlus size={18} aria-hidden />}
        loading={isRegistering}
        disabled={!text.trim()}
        onClick={register}
      >
        Зарегистрировать всех{toEnter.length > 0 && ` (${toEnter.length})`}
      </Button>
    </Stack>
  )
}

import { Button, Stack, Textarea } from '@mantine/core'
import { ListPlus } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import classes from './RegisterByList.module.css'
import { canEnter, OUTCOME_TEXTS, planNames, type RegisterFormProps, toNewEntry } from './register-form.ts'
import { type NamedEntry, parseNameList } from './registration-lists.ts'

/** What the director should look at comes first: a new player may be a known one with a typing error. */
const TONES = ['left out', 'new', 'known', 'entered'] as const

interface Line {
  name: string
  outcome: string
  tone: (typeof TONES)[number]
}

const toPreview = (line: NamedEntry): Line => ({
  name: line.name,
  outcome: OUTCOME_TEXTS[line.outcome.kind],
  tone: !canEnter(line) ? 'left out' : line.outcome.kind === 'new player' ? 'new' : 'known',
})

/** Enters a pasted list of names, and shows for each line what will become of it and what has. */
export function RegisterByList(props: RegisterFormProps & { chips?: number }) {
  const { actions, chips, ignoresCase, onRegistered } = props
  const [text, setText] = useState('')
  const [result, setResult] = useState<Line[]>([])
  const planned = planNames(parseNameList(text), props)
  const toEnter = planned.filter(canEnter)

  const [register, isRegistering] = useWrite(async () => {
    // Lines after the last free place are no errors: nobody tried them.
    const leftOut =
      planned.filter(({ outcome }) => outcome.kind !== 'tournament full').length - toEnter.length
    const people = toEnter.map((line) => ({ ...toNewEntry(line), chips }))
    const refusals = await actions.bulkRegisterPlayers(people, leftOut, ignoresCase)
    if (!refusals) return
    const tried = toEnter.map(({ name }, index): Line => {
      const refusal = refusals[index]
      return refusal
        ? { name, outcome: refusal, tone: 'left out' }
        : { name, outcome: 'зарегистрирован', tone: 'entered' }
    })
    setResult([...planned.filter((line) => !canEnter(line)).map(toPreview), ...tried])
    setText('')
    onRegistered()
  })

  const lines = (text ? planned.map(toPreview) : result).toSorted(
    (a, b) => TONES.indexOf(a.tone) - TONES.indexOf(b.tone),
  )
  return (
    <Stack gap="md">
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

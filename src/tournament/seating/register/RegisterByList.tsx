import { Text, Textarea } from '@mantine/core'
import { useEffect, useMemo, useRef, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { AllNew } from '@/core/import/AllNew.tsx'
import { randomId } from '@/core/random-id.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { toDone } from '../entry-context.ts'
import { listNames, tell } from '../telling.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { describeOutcome, isAside, NamedOutcome } from './NamedOutcome.tsx'
import { OpenNames, useEntering } from './OpenNames.tsx'
import classes from './RegisterByList.module.css'
import { canEnter, useKeptText, useNamedEntries } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'
import { SitDownSwitch } from './SitDownSwitch.tsx'
import { parseNameList, writePerson } from './typed-people.ts'

/** What the director should look at comes first: a new player may be a known one with a typing error. */
const TONES = ['asked', 'left out', 'new', 'known', 'entered'] as const

interface Line {
  name: string
  outcome: string
  tone: (typeof TONES)[number]
  /** Nobody tried him, so it is no error: there was no place, and the limit stayed, or the line doesn't sign him up. */
  isLeft?: boolean
  /** How he is written, where a person has to tell who he is. */
  back?: string
  /** As long as it is planned. */
  planned?: NamedEntry
}

const labelOf = ({ name, phone = '' }: NamedEntry) => name || phone

const isUnclear = ({ outcome }: NamedEntry) => outcome === 'asked' || outcome === 'nameless'

const toPreview = (line: NamedEntry): Line => ({
  name: labelOf(line),
  outcome: describeOutcome(line),
  tone: toTone(line),
  isLeft: isAside(line),
  back: isUnclear(line) ? writePerson(line) : undefined,
})

/** «Пятница, вечер», which nobody looks for among the players. */
const isNobody = ({ outcome, remark }: NamedEntry) => outcome === 'nobody' && !remark

function toTone(line: NamedEntry): Line['tone'] {
  if (line.outcome === 'asked') return 'asked'
  if (!canEnter(line)) return 'left out'
  return line.outcome === 'new player' ? 'new' : 'known'
}

interface RegisterByListProps {
  panel: EntryPanel
  chips?: number
  action?: string
  /** Closes the dialog that it stands in. */
  onCancel?: () => void
}

/** Enters a pasted list of names, and shows for each line what will become of it and what has. */
export function RegisterByList(props: RegisterByListProps) {
  const { panel, chips, action = 'Зарегистрировать всех', onCancel } = props
  const { done, failed } = panel.settings.texts.bulkRegisterPlayers
  /** What has become of the last list, and those of it about whom the director is asked after all: their lines are back. */
  const [result, setResult] = useState({ lines: [] as Line[], back: '' })
  const hasKeyboard = useScreen('tablet')
  const typedNow = useRef('')
  const enter = useEntering(panel)

  const [pasted] = useState(panel.drafts.get('list') ?? '')
  const form = useSubmitForm({
    stored: { text: pasted, sitsDown: false },
    isFleeting: true,
    afterwards: { text: '', sitsDown: false },
    validate: { text: (text) => (parseNameList(text).length ? null : 'Введите список игроков') },
    async submit(_, { sitsDown }) {
      const settled = (await settle()).filter((line) => !isNobody(line))
      const toEnter = settled.filter(canEnter)
      const place = { chips, is_playing: sitsDown }
      const outcomes = toEnter.length ? await panel.actions.enterByNames(toEnter, place) : []
      // The next list stands in the field by now, so they wait below that one.
      if (typedNow.current)
        panel.setOpenNames((others) => [
          ...others,
          ...settled.filter(isUnclear).map((line) => ({ id: randomId(), line, place })),
        ])
      const tried = outcomes.map(({ name, refusal, isLeft, isAsked, entered }, index): Line => {
        if (!refusal) return { name, outcome: entered, tone: 'entered' }
        const person = toEnter[index]
        const back = isAsked && person ? writePerson(person) : undefined
        return { name, outcome: refusal, tone: 'left out', isLeft, back }
      })
      return [...settled.filter((line) => !canEnter(line)).map(toPreview), ...tried]
    },
    done(lines) {
      const count = lines.filter(({ tone }) => tone === 'entered').length
      const left = lines.filter(({ isLeft }) => isLeft).length
      const message = done(toDone([], { count, missed: lines.length - count - left }))
      // The next list may have taken the place of this one by now.
      const refused = lines.filter(({ tone }) => tone !== 'entered').map(({ name }) => name)
      return tell(message, {
        names: [],
        notes: [refused.length ? `Не записаны: ${listNames(refused)}` : undefined],
      })
    },
    failed,
    onDone(lines) {
      const asked = lines.flatMap((line) => line.back ?? [])
      // Counted, or a number without a name would be that of the next one.
      const back = asked.map((line, at) => `${at + 1}. ${line}`).join('\n')
      setResult({ lines: lines.filter((line) => !line.back), back })
      form.set({ text: back })
    },
  })
  const { text } = form.values
  useEffect(() => {
    typedNow.current = text
  }, [text])
  useKeptText(panel, 'list', text)
  const people = useMemo(() => parseNameList(text), [text])
  const { lines: read, choose, settle } = useNamedEntries(people, panel, true)
  const planned = read.filter((line) => !isNobody(line))
  const nobody = read.filter(isNobody)
  const toEnter = planned.filter(canEnter)
  const asked = planned.filter(({ outcome }) => outcome === 'asked')
  const lines = [
    ...(text ? planned.map((line) => ({ ...toPreview(line), planned: line })) : []),
    ...(text === result.back ? result.lines : []),
  ].toSorted((a, b) => TONES.indexOf(a.tone) - TONES.indexOf(b.tone))
  return (
    <SubmitForm
      form={form}
      action={
        toEnter.length
          ? `${action} (${toEnter.length})`
          : asked.length
            ? `Скажите, кто это (${asked.length})`
            : action
      }
      // Nobody waits for the answers about others: their lines stay.
      isBlocked={!text.trim() || (asked.length > 0 && !toEnter.length)}
      onCancel={onCancel}
      cancelLabel={result.lines.length && !text ? 'Готово' : undefined}
    >
      <SitDownSwitch panel={panel} {...form.field('sitsDown')} />
      <Textarea
        label="Список игроков"
        description="Каждое имя с новой строки"
        placeholder={'Иван Петров\nАнна Котова\nСергей Волков'}
        rows={7}
        data-autofocus={hasKeyboard || undefined}
        {...form.field('text')}
      />
      <AllNew asked={asked} onChoose={choose} />
      {lines.length > 0 && (
        <ol className={classes.lines} aria-label={text ? 'Что будет зарегистрировано' : 'Итог регистрации'}>
          {lines.map(({ name, outcome, tone, planned }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place in the list, and names repeat
            <li key={index} data-tone={tone}>
              <span>{name}</span>
              {planned ? <NamedOutcome line={planned} isInRow onChoose={choose} /> : <span>{outcome}</span>}
            </li>
          ))}
        </ol>
      )}
      {nobody.length > 0 && (
        <Text size="sm" c="dimmed" lineClamp={4}>
          Не игроки: {nobody.map(({ name }) => name).join(' · ')}
        </Text>
      )}
      {onCancel && (
        <OpenNames
          panel={panel}
          onEnter={enter}
          onWrite={(person) => form.set({ text: `${text}\n${person} `.trimStart() })}
        />
      )}
    </SubmitForm>
  )
}

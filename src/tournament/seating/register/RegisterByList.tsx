import { Textarea } from '@mantine/core'
import { useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { AllNew } from '@/core/import/AllNew.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { toDone } from '../entry-context.ts'
import { listNames, tell } from '../telling.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { describeOutcome, NamedOutcome } from './NamedOutcome.tsx'
import classes from './RegisterByList.module.css'
import { canEnter, useKeptText, useNamedEntries } from './register-form.ts'
import { type NamedEntry, parseNameList } from './registration-lists.ts'
import { SitDownSwitch } from './SitDownSwitch.tsx'

/** What the director should look at comes first: a new player may be a known one with a typing error. */
const TONES = ['asked', 'left out', 'new', 'known', 'entered'] as const

interface Line {
  name: string
  outcome: string
  tone: (typeof TONES)[number]
  /** There was no place, and the limit stayed: nobody tried him, so it is no error. */
  isLeft?: boolean
  /** As long as it is planned. */
  planned?: NamedEntry
}

const toPreview = (line: NamedEntry): Line => ({
  name: line.name,
  outcome: describeOutcome(line),
  tone: toTone(line),
})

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
  const [result, setResult] = useState<Line[]>([])
  const hasKeyboard = useScreen('tablet')

  const [pasted] = useState(panel.drafts.get('list') ?? '')
  const form = useSubmitForm({
    stored: { text: pasted, sitsDown: false },
    isFleeting: true,
    afterwards: { text: '', sitsDown: false },
    validate: { text: (text) => (parseNameList(text).length ? null : 'Введите список игроков') },
    async submit(_, { sitsDown }) {
      const outcomes = await panel.actions.enterByNames(toEnter, { chips, is_playing: sitsDown })
      const tried = outcomes.map(({ refusal, isLeft, entered }, index): Line => {
        const name = toEnter[index]?.name ?? ''
        return refusal
          ? { name, outcome: refusal, tone: 'left out', isLeft }
          : { name, outcome: entered, tone: 'entered' }
      })
      return [...planned.filter((line) => !canEnter(line)).map(toPreview), ...tried]
    },
    done(lines) {
      const count = lines.filter(({ tone }) => tone === 'entered').length
      const left = lines.filter(({ isLeft }) => isLeft).length
      const message = done(toDone([], { count, missed: lines.length - count - left }))
      // The next list may have taken the place of this one by now.
      const refused = lines.filter(({ tone }) => tone !== 'entered').map(({ name }) => name)
      return tell(message, { names: [], notes: [listNames(refused)] })
    },
    failed,
    onDone: setResult,
  })
  const { text } = form.values
  useKeptText(panel, 'list', text)
  const names = parseNameList(text)
  const [planned, choose] = useNamedEntries(
    names.map((name) => ({ name })),
    panel,
  )
  const toEnter = planned.filter(canEnter)
  const asked = planned.filter(({ outcome }) => outcome === 'asked')
  const lines = (text ? planned.map((line) => ({ ...toPreview(line), planned: line })) : result).toSorted(
    (a, b) => TONES.indexOf(a.tone) - TONES.indexOf(b.tone),
  )
  return (
    <SubmitForm
      form={form}
      action={
        asked.length
          ? `Скажите, кто это (${asked.length})`
          : toEnter.length
            ? `${action} (${toEnter.length})`
            : action
      }
      isBlocked={!text.trim() || asked.length > 0}
      onCancel={onCancel}
      cancelLabel={result.length && !text ? 'Готово' : undefined}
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
    </SubmitForm>
  )
}

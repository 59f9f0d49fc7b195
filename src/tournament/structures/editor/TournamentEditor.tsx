/*
 * Edits a tournament's settings in tabs, be it new, a copy or already stored; an id on
 * `tournament` tells the last from the others. The form hook checks the typed values, asks what
 * has to be confirmed, and then creates the tournament with its levels or sends just the changed
 * columns. Levels of a new tournament live in `structure` beside the form values; those of a
 * stored one are left to BlindStructureEditor and take no part in this save. `ask` has to run
 * before `submit`, which picks up the answers kept in `decided`.
 */
import { Alert } from '@mantine/core'
import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { confirmDate } from '../../record/confirm-start.tsx'
import { unusedSettings } from '../../record/formats.ts'
import { tellAboutMove } from '../../record/moved-start.ts'
import { useTournament } from '../../record/queries.ts'
import { isFinished } from '../../record/statuses.ts'
import { changeTournament, createTournament, type SettingsChange } from '../actions.ts'
import type { GeneratorParameters } from '../generator/generator.ts'
import { QUICK_BLIND_STRUCTURES } from '../generator/presets.ts'
import { BlindStructureEditor } from '../levels/BlindStructureEditor.tsx'
import { countedLevels } from '../levels/level-texts.ts'
import {
  type ChangeLevels,
  changeWithSales,
  describeFault,
  readLevels,
  type StructureLevel,
} from '../levels/levels.ts'
import { SoldUntil } from '../levels/SoldUntil.tsx'
import { type TournamentTemplate, useBlindLevels, useStructureTemplates } from '../queries.ts'
import { StructureField } from '../StructureField.tsx'
import { QuickTemplateLoader } from '../templates/QuickTemplateLoader.tsx'
import { AdvancedTab } from './AdvancedTab.tsx'
import { AnalysisTab } from './AnalysisTab.tsx'
import { askAboutSold, readSold } from './ask-about-sold.ts'
import { BasicTab } from './BasicTab.tsx'
import { StructureTab } from './StructureTab.tsx'
import { ownStructure, type StructureChoice } from './structure-choice.ts'
import classes from './TournamentEditor.module.css'
import {
  applyTemplate,
  changedColumns,
  type EditedTournament,
  formToNewTournament,
  formToTournament,
  NEW_TOURNAMENT,
  pickColumns,
  type TournamentForm,
  tournamentToForm,
  validateTournament,
  withoutTemplate,
} from './tournament-form.ts'

/** What a new tournament begins with. */
interface Filled {
  form: TournamentForm
  structure: StructureChoice
}

interface TournamentEditorProps {
  /**
   * Null starts from NEW_TOURNAMENT; a record without an id is a copy, which fills the form but is
   * created as a new tournament.
   */
  tournament: EditedTournament | null
  clubId: string | undefined
  /** The levels that a new tournament begins with. */
  firstStructure: StructureChoice
  /** What the generator was last asked for. */
  parameters: GeneratorParameters
  onParametersChange: (parameters: GeneratorParameters) => void
  onCancel: () => void
  /** Gets the levels of a new tournament. */
  onSaved: (structure: StructureChoice) => void
}

interface FormOptions extends Pick<TournamentEditorProps, 'tournament' | 'clubId' | 'onSaved'> {
  /** What is stored by now: somebody else may save while this is open. */
  record: EditedTournament | null | undefined
  isOver: boolean
  structure: StructureChoice
  onInvalid: (errors: object) => void
}

/** What a save has come to: words about it and, of a stored tournament, what can be taken back. */
interface Saved {
  text: string
  /**
   * Absent after creating, and where a press turned out to change nothing; then no way back is
   * offered.
   */
  change?: SettingsChange
}

const SAVED: Saved = { text: 'Данные успешно сохранены' }

function useTournamentForm(options: FormOptions) {
  const { tournament, record, isOver, clubId, structure, onSaved, onInvalid } = options
  const id = tournament?.id
  const [initial] = useState(() => (tournament ? tournamentToForm(tournament) : NEW_TOURNAMENT))
  // Follows the record as it is read again, while `initial` stays as it was on the first render
  // and serves until there is a record.
  const stored = record ? tournamentToForm(record) : initial
  const [own] = useState(ownSaves<EditedTournament>)
  /** By the changes of each press: what the question about them was answered, and whether anybody has entered. */
  const decided = useRef(new WeakMap<object, { corrected: string[]; hasEntries: boolean }>())
  // Undoing is the same call with both sides swapped. If a fee went from 500 to 700, the save had
  // settings 700 and seen 500; going back writes 500 and expects 700. The corrected columns are
  // the same both ways.
  const offerBack = useOfferBack(
    ({ settings, seen, corrected }: SettingsChange) =>
      changeTournament(id ?? '', { settings: seen, seen: settings, corrected }, true),
    {
      done: 'Прежние настройки вернулись',
      failed: 'Настройки не вернулись',
    },
  )
  return useSubmitForm({
    of: id ?? tournament?.copied_from,
    stored: { ...stored },
    // Levels are checked only for a new tournament, as only then does this form send them. A fault
    // goes under the key `levels`, by which `onInvalid` finds the tab to open.
    validate: (typed) => ({
      ...validateTournament(typed, isOver),
      ...(!id && { levels: describeFault(structure.levels) }),
    }),
    // Settles the date first and what was sold second; a refusal of the date ends it before
    // anything is read. A new tournament has sold nothing yet, and a finished one isn't asked
    // about either.
    async ask(changes, values) {
      const isDated = 'start_time' in changes || 'time_zone' in changes
      if (isDated && !(await confirmDate(formToTournament(values), 'Сохранить'))) return false
      if (!id || isOver) return true
      const sold = await readSold(id)
      const corrected = await askAboutSold(sold, formToTournament(stored), changedColumns(stored, values))
      // Kept by the identity of `changes`, so `submit` finds the answer only if it gets that very
      // object. An answer to an earlier press can't be taken for this one.
      if (corrected) decided.current.set(changes, { corrected, hasEntries: sold.entries.length > 0 })
      // An empty list is truthy and lets the save go on: nothing sold is affected, or the new
      // price is only for new sales. Only undefined, when the question was dismissed, stops it.
      return Boolean(corrected)
    },
    async submit(changes, values, newId): Promise<Saved> {
      if (!id) {
        const settings = { ...formToNewTournament(values, clubId ?? null), id: newId }
        await createTournament(settings, structure.levels, tournament?.copied_from)
        return SAVED
      }
      const row = own.latestOf(record ?? tournament)
      const form = tournamentToForm(row)
      // The typed changes are laid over the latest row, not over the one that the editor opened
      // with. Columns that somebody else has changed meanwhile don't differ here and aren't
      // written back to their old values.
      const settings = changedColumns(form, { ...form, ...changes })
      if (!Object.keys(settings).length) return SAVED
      // Without a kept answer, as for a finished tournament, no sold item is corrected and nobody
      // is told of a move.
      const { corrected = [], hasEntries } = decided.current.get(changes) ?? {}
      // `seen` holds the row's values of just the columns being written, which is also all that
      // undoing needs.
      const change = { settings, seen: pickColumns(row, settings), corrected }
      const [text] = await Promise.all([
        settings.start_time && hasEntries ? tellAboutMove(row, settings.start_time) : SAVED.text,
        changeTournament(id, change),
      ])
      // Noted only after both calls have succeeded, so that the next press compares with what this
      // one has stored.
      own.note(row, { ...row, ...settings })
      return { text, change }
    },
    isUndoable: Boolean(id),
    done: ({ text, change }) => [
      id ? 'Мероприятие обновлено' : 'Мероприятие создано',
      text,
      change && offerBack(change),
    ],
    failed: 'Не удалось сохранить мероприятие',
    onInvalid,
    onDone: () => onSaved(structure),
  })
}

export function TournamentEditor({
  tournament,
  clubId,
  firstStructure,
  parameters,
  onParametersChange,
  onCancel,
  onSaved,
}: TournamentEditorProps) {
  const id = tournament?.id
  const { data: record } = useTournament(id)
  // The record's status wins over the one passed in, since the tournament may finish while the
  // editor is open.
  const isOver = Boolean(id && isFinished((record ?? tournament).status))
  const [tab, setTab] = useLasting('tournament tab', 'basic')
  // Frozen on the first render. For a copy, the modal makes a new object by `ownStructure` each
  // time it renders, and the comparison with `begun` below would then report unsaved work that
  // nobody did.
  const [begun] = useState(firstStructure)
  const [structure, setStructure] = useLasting('tournament structure', begun)
  const templates = useStructureTemplates(clubId ?? null)
  const { data: storedLevels } = useBlindLevels(id)
  const form = useTournamentForm({
    tournament,
    record,
    isOver,
    clubId,
    structure,
    onSaved,
    // The blinds tab opens only if the levels are the sole fault. With a faulty start time as
    // well, the basic tab comes first.
    onInvalid: ({ levels, ...others }: { levels?: unknown }) =>
      setTab(levels && !Object.keys(others).length ? 'blinds' : 'basic'),
  })
  const { values, errors, set: change } = form
  // Compares objects, not levels: editing a level and changing it back still counts as unsaved,
  // because each edit makes a new choice.
  useUnsavedWork(structure !== begun && !form.isStoring)
  const messages = Object.values(errors)

  // The newest levels, also between renders: two edits before the next render build on each other
  // instead of both starting from the same old list.
  const latest = useRef(structure.levels)
  // Has no dependency list on purpose of order: after each render it takes over levels that came
  // another way, such as from a card or a template.
  useLayoutEffect(() => {
    latest.current = structure.levels
  })
  const changeLevels = useCallback<ChangeLevels>(
    (apply) => {
      // One edit yields the new levels and a matching change of the form. Both have to be applied,
      // or the form's settings would still refer to the old list.
      const { levels, moveSales } = changeWithSales<TournamentForm>(latest.current, apply)
      latest.current = levels
      setStructure(ownStructure(levels))
      change(moveSales)
    },
    [change, setStructure],
  )
  /** What the last template has filled in. */
  const filled = useRef<{ before: Filled; after: Filled }>(undefined)
  // A second template replaces the first instead of piling up on it: what the last one filled in
  // is taken out before the new one is applied.
  const startFromTemplate = (template: TournamentTemplate, levels: StructureLevel[]) => {
    const last = filled.current
    // The structure goes back only while it is still the very object that the last template set.
    // Say S was there, template A brought levels and B has none: S returns. Had a card been chosen
    // after A, that choice would stay.
    const before = {
      form: last ? withoutTemplate(values, last.before.form, last.after.form) : values,
      structure: last && structure === last.after.structure ? last.before.structure : structure,
    }
    const after = {
      form: applyTemplate(before.form, template),
      structure: levels.length ? ownStructure(levels) : before.structure,
    }
    // The next call compares with these same objects, so they are kept as they are and not copied.
    filled.current = { before, after }
    change(after.form)
    setStructure(after.structure)
    if (!levels.length) return
    toast.success('Структура блайндов применена', `${countedLevels(levels.length)} загружено из шаблона`)
  }

  // Templates whose levels can't be read come out empty and are left out of the quick choices. The
  // `id` in here is the template's and hides the tournament's.
  const ownStructures = (templates.data ?? [])
    .map(({ id, name, levels }) => ({ id, name, levels: readLevels(levels) }))
    .filter(({ levels }) => levels.length)

  const tabs = [
    {
      id: 'basic',
      label: 'Основное',
      content: (
        <>
          {!tournament && (
            <QuickTemplateLoader
              clubId={clubId ?? null}
              structures={templates.data}
              onApply={startFromTemplate}
            />
          )}
          <BasicTab
            form={values}
            errors={errors}
            clubId={clubId ?? tournament?.clan_id ?? null}
            isOver={isOver}
            onChange={change}
          />
        </>
      ),
    },
    {
      id: 'structure',
      label: 'Структура',
      keepsInput: true,
      content: (
        <StructureTab
          choice={structure}
          onChoose={setStructure}
          templates={templates.data ?? []}
          stacks={values}
          parameters={parameters}
          onParametersChange={onParametersChange}
        />
      ),
    },
    {
      id: 'blinds',
      label: 'Блайнды',
      content: id ? (
        <BlindStructureEditor tournamentId={id} clubId={clubId} isOver={isOver} />
      ) : (
        <>
          <SectionHeading level={3} title="Структура блайндов" caption="Редактируйте уровни и перерывы">
            <SoldUntil
              tournament={{ ...values, ...unusedSettings(values.tournament_format, values.addon_enabled) }}
            />
          </SectionHeading>
          <StructureField
            levels={structure.levels}
            onChange={changeLevels}
            quick={[...QUICK_BLIND_STRUCTURES, ...ownStructures]}
            applied={({ id, name, levels }) =>
              id ? ['Структура применена', `${countedLevels(levels.length)} из шаблона "${name}"`] : undefined
            }
          />
        </>
      ),
    },
    {
      id: 'analysis',
      label: 'Анализ',
      content: <AnalysisTab form={values} levels={id ? readLevels(storedLevels) : structure.levels} />,
    },
    {
      id: 'advanced',
      label: 'Настройки',
      content: <AdvancedTab form={values} onChange={change} />,
    },
  ]
  return (
    <SubmitForm form={form} action={id ? 'Сохранить' : 'Создать турнир'} onCancel={onCancel}>
      {messages.length > 0 && (
        <Alert color="danger" role="alert">
          <ul className={classes.messages}>
            {messages.map((message) => (
              <li key={String(message)}>{message}</li>
            ))}
          </ul>
        </Alert>
      )}
      <PanelTabs
        // A stored tournament has its structure already.
        tabs={tabs.filter((one) => !(id && one.id === 'structure'))}
        label="Настройки турнира"
        value={tab}
        onChange={setTab}
        panelClass={classes.panel}
      />
    </SubmitForm>
  )
}

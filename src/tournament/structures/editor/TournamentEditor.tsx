import { Alert } from '@mantine/core'
import { type Dispatch, type SetStateAction, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { confirmDate } from '../../record/confirm-start.ts'
import { unusedSettings } from '../../record/formats.ts'
import { useTournament } from '../../record/queries.ts'
import { isFinished } from '../../record/statuses.ts'
import { changeTournament, createTournament } from '../actions.ts'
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
  type TournamentForm,
  tournamentToForm,
  validateTournament,
} from './tournament-form.ts'

interface TournamentEditorProps {
  tournament: EditedTournament | null
  clubId: string | undefined
  /** The levels that a new tournament is stored with. */
  structure: StructureChoice
  onStructureChange: Dispatch<SetStateAction<StructureChoice>>
  /** What the generator was last asked for. */
  parameters: GeneratorParameters
  onParametersChange: (parameters: GeneratorParameters) => void
  onCancel: () => void
  onSaved: () => void
}

const hasEnded = (tournament: EditedTournament | null) =>
  Boolean(tournament?.id && isFinished(tournament.status))

interface FormOptions extends Pick<TournamentEditorProps, 'tournament' | 'clubId' | 'structure' | 'onSaved'> {
  onInvalid: (errors: object) => void
}

function useTournamentForm({ tournament, clubId, structure, onSaved, onInvalid }: FormOptions) {
  const id = tournament?.id
  const [initial] = useState(() => (tournament ? tournamentToForm(tournament) : NEW_TOURNAMENT))
  // What somebody else saves meanwhile arrives in the form.
  const { data: record } = useTournament(id)
  const stored = record ? tournamentToForm(record) : initial
  const asked = useRef<{ corrected: string[]; isMoved: boolean }>({ corrected: [], isMoved: false })
  /** What is switched off, such as the add-on, is stored without its price and levels: nobody else knows them any more. */
  const before = useRef<ReturnType<typeof changedColumns>>({})
  const offerBack = useOfferBack(
    (settings: typeof before.current) => changeTournament(id ?? '', settings, []),
    {
      done: 'Прежние настройки вернулись',
      failed: 'Настройки не вернулись',
    },
  )
  return useSubmitForm({
    stored: { ...stored },
    validate: (typed) => ({
      ...validateTournament(typed, hasEnded(tournament)),
      ...(!id && { levels: describeFault(structure.levels) }),
    }),
    async ask(changes, values) {
      const isDated = 'start_time' in changes || 'time_zone' in changes
      if (isDated && !(await confirmDate(formToTournament(values), 'Сохранить'))) return false
      if (!id) return true
      const sold = await readSold(id)
      const corrected = await askAboutSold(sold, formToTournament(stored), changedColumns(stored, values))
      if (corrected) asked.current = { corrected, isMoved: isDated && sold.entries.length > 0 }
      return Boolean(corrected)
    },
    async submit(_, values, newId) {
      if (!id)
        return createTournament(
          { ...formToNewTournament(values, clubId ?? null), id: newId },
          structure.levels,
          tournament?.copied_from,
        )
      const changes = changedColumns(stored, values)
      before.current = changedColumns(values, stored)
      return Object.keys(changes).length ? changeTournament(id, changes, asked.current.corrected) : id
    },
    done: () => [
      id ? 'Мероприятие обновлено' : 'Мероприятие создано',
      asked.current.isMoved
        ? 'Записавшимся о новом времени никто не сообщит: предупредите их'
        : 'Данные успешно сохранены',
      // What was sold for another price can't be told from the rest once that is put right.
      Object.keys(before.current).length && !asked.current.corrected.length
        ? offerBack(before.current)
        : undefined,
    ],
    failed: 'Не удалось сохранить мероприятие',
    onInvalid,
    onDone: onSaved,
  })
}

export function TournamentEditor({
  tournament,
  clubId,
  structure,
  onStructureChange,
  parameters,
  onParametersChange,
  onCancel,
  onSaved,
}: TournamentEditorProps) {
  const id = tournament?.id
  const isOver = hasEnded(tournament)
  const [tab, setTab] = useState('basic')
  const templates = useStructureTemplates(clubId ?? null)
  const { data: storedLevels } = useBlindLevels(id)
  const form = useTournamentForm({
    tournament,
    clubId,
    structure,
    onSaved,
    onInvalid: ({ levels, ...others }: { levels?: unknown }) =>
      setTab(levels && !Object.keys(others).length ? 'blinds' : 'basic'),
  })
  const { values, errors, set: change } = form
  const messages = Object.values(errors)

  const latest = useRef(structure.levels)
  useLayoutEffect(() => {
    latest.current = structure.levels
  })
  const changeLevels = useCallback<ChangeLevels>(
    (apply) => {
      const { levels, moveSales } = changeWithSales<TournamentForm>(latest.current, apply)
      latest.current = levels
      onStructureChange(ownStructure(levels))
      change(moveSales)
    },
    [onStructureChange, change],
  )
  const startFromTemplate = (template: TournamentTemplate, levels: StructureLevel[]) => {
    change((before) => applyTemplate(before, template))
    if (!levels.length) return
    onStructureChange(ownStructure(levels))
    toast.success('Структура блайндов применена', `${countedLevels(levels.length)} загружено из шаблона`)
  }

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
          onChoose={onStructureChange}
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

/*
 * Creates a tournament or edits a stored one through tabs that share one form state. A new one
 * keeps its levels in the parent's structure choice and is saved together with them; for a stored
 * one the blinds tab works on the tournament's id by itself, and the save here leaves levels out.
 * Submitting validates the form first, then sends either everything or just the changed columns,
 * and calls onSaved once that has succeeded.
 */
import { Alert, Tabs } from '@mantine/core'
import { type Dispatch, type SetStateAction, useCallback, useState } from 'react'
import { useAction } from '@/core/use-action.ts'
import { toast } from '@/ui/toast.ts'
import { AdvancedTab } from './AdvancedTab.tsx'
import { AnalysisTab } from './AnalysisTab.tsx'
import { saveTournament } from './actions.ts'
import { BasicTab } from './BasicTab.tsx'
import { BlindStructureEditor } from './BlindStructureEditor.tsx'
import { DialogForm } from './DialogForm.tsx'
import type { ChangeLevels } from './LevelList.tsx'
import { readLevels, type StructureLevel } from './levels.ts'
import { QUICK_BLIND_STRUCTURES } from './presets.ts'
import { QuickTemplateLoader } from './QuickTemplateLoader.tsx'
import { type TournamentTemplate, useBlindLevels, useStructureTemplates } from './queries.ts'
import { StructureField } from './StructureField.tsx'
import { StructureTab } from './StructureTab.tsx'
import { ownStructure, type StructureChoice } from './structure-choice.ts'
import classes from './TournamentEditor.module.css'
import { describeSize } from './templates.ts'
import {
  applyTemplate,
  changedColumns,
  type EditedTournament,
  formToNewTournament,
  NEW_TOURNAMENT,
  type TournamentForm,
  tournamentToForm,
  validateTournament,
} from './tournament-form.ts'

interface TournamentEditorProps {
  /**
   * Null starts a new tournament from NEW_TOURNAMENT.
   */
  tournament: EditedTournament | null
  clanId: string | undefined
  /** The levels that a new tournament is stored with. */
  structure: StructureChoice
  /**
   * Has to accept an updater function as well as a value, because changeLevels works out the next
   * levels from the latest choice.
   */
  onStructureChange: Dispatch<SetStateAction<StructureChoice>>
  onCancel: () => void
  onSaved: () => void
}

export function TournamentEditor({
  tournament,
  clanId,
  structure,
  onStructureChange,
  onCancel,
  onSaved,
}: TournamentEditorProps) {
  // Decides between the two modes: without an id the structure tab is offered and the levels come
  // from `structure`, with one they come from the server.
  const id = tournament?.id
  // Fixed at the first render. It is the baseline for changedColumns, so a tournament that is
  // fetched again while the editor is open alters neither this nor the form; showing another
  // tournament takes a remount.
  const [initial] = useState(() => (tournament ? tournamentToForm(tournament) : NEW_TOURNAMENT))
  const [form, setForm] = useState(initial)
  // Turns true at the first submit and stays so. Before that no errors are shown; afterwards they
  // follow the typing, since validation runs on each render.
  const [isChecked, setIsChecked] = useState(false)
  const [tab, setTab] = useState<string | null>('basic')
  const templates = useStructureTemplates(clanId ?? null)
  // Feeds the analysis of a stored tournament. The hook is called for a new one as well, with an
  // undefined id, as hooks must run in the same order on each render.
  const stored = useBlindLevels(id)

  const change = (fields: Partial<TournamentForm>) => setForm((before) => ({ ...before, ...fields }))
  // Receives a function from old levels to new ones instead of a finished list. Running it inside
  // the state updater makes two quick edits build on each other, where a list captured at render
  // would lose the first. The callback keeps its identity as long as onStructureChange does.
  const changeLevels = useCallback<ChangeLevels>(
    (apply) => onStructureChange(({ levels }) => ownStructure(apply(levels))),
    [onStructureChange],
  )
  // Lays the template over the form as it stands. A template without levels changes the settings
  // alone: the structure chosen so far stays, and no message about blinds appears.
  const startFromTemplate = (template: TournamentTemplate, levels: StructureLevel[]) => {
    setForm((before) => applyTemplate(before, template))
    if (!levels.length) return
    onStructureChange(ownStructure(levels))
    toast.success('Структура блайндов применена', describeSize(levels))
  }

  const [save, isSaving] = useAction(
    async () => {
      // A new tournament is sent whole, along with the levels held by the parent.
      if (!id) await saveTournament(formToNewTournament(form, clanId ?? null), structure.levels)
      else {
        // Sends just what differs from the baseline: if only the name was edited, only its change
        // goes out. With no difference there is no request, yet onSaved still runs. The null
        // stands where the levels go for a new tournament.
        const changes = changedColumns(initial, form)
        if (Object.keys(changes).length) await saveTournament(changes, null, id)
      }
      onSaved()
    },
    {
      done: tournament ? 'Мероприятие обновлено' : 'Мероприятие создано',
      failed: 'Не удалось сохранить мероприятие',
    },
  )
  // Computed on each render from the current form, so submit reads the errors of what is on
  // screen.
  const errors = validateTournament(form)
  const messages = Object.values(errors)
  // Errors are marked on fields in the basic tab, so a refused submit switches there; otherwise
  // the user could be left on a tab that shows no marked field. Saving starts only with an empty
  // list of messages.
  const submit = () => {
    setIsChecked(true)
    if (messages.length) setTab('basic')
    else save()
  }
  return (
    <DialogForm
      action={tournament ? 'Сохранить' : 'Создать турнир'}
      onSubmit={submit}
      onCancel={onCancel}
      isBusy={isSaving}
    >
      {isChecked && messages.length > 0 && (
        <Alert color="danger" role="alert">
          <ul className={classes.messages}>
            {messages.map((message) => (
              <li key={message}>{message}</li>
            ))}
          </ul>
        </Alert>
      )}
      <Tabs value={tab} onChange={setTab} classNames={{ list: classes.tabs, panel: classes.panel }}>
        <Tabs.List>
          <Tabs.Tab value="basic">Основное</Tabs.Tab>
          {!id && <Tabs.Tab value="structure">Структура</Tabs.Tab>}
          <Tabs.Tab value="blinds">Блайнды</Tabs.Tab>
          <Tabs.Tab value="analysis">Анализ</Tabs.Tab>
          <Tabs.Tab value="advanced">Настройки</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="basic">
          {!tournament && (
            <QuickTemplateLoader
              clanId={clanId ?? null}
              structures={templates.data}
              onApply={startFromTemplate}
            />
          )}
          <BasicTab form={form} errors={isChecked ? errors : {}} onChange={change} />
        </Tabs.Panel>
        {!id && (
          <Tabs.Panel value="structure">
            <StructureTab
              choice={structure}
              onChoose={onStructureChange}
              templates={templates.data ?? []}
              stacks={form}
            />
          </Tabs.Panel>
        )}
        <Tabs.Panel value="blinds">
          {id ? (
            <BlindStructureEditor tournamentId={id} clanId={clanId} />
          ) : (
            <>
              <div>
                <h3>Структура блайндов</h3>
                Редактируйте уровни и перерывы
              </div>
              <StructureField
                levels={structure.levels}
                onChange={changeLevels}
                quick={QUICK_BLIND_STRUCTURES}
                templates={templates.data}
              />
            </>
          )}
        </Tabs.Panel>
        <Tabs.Panel value="analysis">
          <AnalysisTab form={form} levels={id ? readLevels(stored.data) : structure.levels} />
        </Tabs.Panel>
        <Tabs.Panel value="advanced">
          <AdvancedTab form={form} onChange={change} />
        </Tabs.Panel>
      </Tabs>
    </DialogForm>
  )
}

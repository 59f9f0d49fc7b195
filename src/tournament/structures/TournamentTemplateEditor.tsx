/*
 * Edits a tournament template, or a new one, as two pieces of state: the plain settings and the
 * blind levels. Both are filled at the first render, changed apart from each other, and joined by
 * withTemplateLevels when the form is submitted with a name. Which number fields appear depends on
 * the chosen format and on the add-on switch.
 */
import { Select, Switch, TextInput } from '@mantine/core'
import { useCallback, useState } from 'react'
import { DialogForm } from '@/ui/DialogForm.tsx'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import { allowsReentry, isKnockout, TOURNAMENT_FORMATS } from '../record/formats.ts'
import type { ChangeLevels } from './LevelList.tsx'
import type { StructureTemplate, TournamentTemplate } from './queries.ts'
import { StructureField } from './StructureField.tsx'
import classes from './TournamentTemplateEditor.module.css'
import {
  NEW_TEMPLATE,
  type TemplateSettings,
  templateLevelMinutes,
  templateLevels,
  templateSettings,
  withTemplateLevels,
} from './templates.ts'
import { wholeNumber } from './typed-number.ts'

interface TournamentTemplateEditorProps {
  /** Without one a new template is made. */
  template: TournamentTemplate | undefined
  /**
   * Serves twice: to work out the starting levels, and as the templates offered in the structure
   * field.
   */
  blindStructures: readonly StructureTemplate[]
  isSaving: boolean
  onCancel: () => void
  /**
   * Gets the settings with the levels already merged in; storing them and reporting isSaving back
   * is up to the caller.
   */
  onSave: (settings: TemplateSettings) => void
}

/**
 * The names of the settings whose type is a number. The mapped type turns each property into its
 * own name or into never, and indexing it by its keys makes a union from which never drops out:
 * participation_fee stays, while name, a string, goes. It keeps number() from being called for a
 * text or a switch.
 */
type NumberSetting = {
  [Name in keyof TemplateSettings]: TemplateSettings[Name] extends number ? Name : never
}[keyof TemplateSettings]

/**
 * The format records carry more than the Select needs, so just the value and label are passed on.
 */
const FORMATS = TOURNAMENT_FORMATS.map(({ value, label }) => ({ value, label }))

/**
 * Pairs of setting and label that are drawn through number(), in this order, for formats that
 * allow re-entry.
 */
const ENTRY_FIELDS: [NumberSetting, string][] = [
  ['reentry_fee', 'Реентри (₽)'],
  ['reentry_chips', 'Реентри стек'],
  ['reentry_end_level', 'Реентри до уровня'],
]

/**
 * Drawn only while the add-on is switched on as well. Switching it off hides the fields without
 * clearing them, so the amounts return when it is switched on again.
 */
const ADDON_FIELDS: [NumberSetting, string][] = [
  ['additional_fee', 'Аддон (₽)'],
  ['additional_chips', 'Аддон стек'],
  ['additional_level', 'Аддон на уровне'],
]

export function TournamentTemplateEditor({
  template,
  blindStructures,
  isSaving,
  onCancel,
  onSave,
}: TournamentTemplateEditorProps) {
  // Read once, at mount. Another template in the props doesn't replace what is being edited; that
  // takes a remount, for example through a key.
  const [settings, setSettings] = useState(() => (template ? templateSettings(template) : NEW_TEMPLATE))
  // Starts from the settings of the line above, so the order of the two matters. The list of
  // structures is read here at the first render only: one that arrives later no longer changes the
  // levels.
  const [levels, setLevels] = useState(() => templateLevels(settings, blindStructures))
  const [isNameMissing, setIsNameMissing] = useState(false)
  const change = (fields: Partial<TemplateSettings>) => setSettings((before) => ({ ...before, ...fields }))
  // The change is itself a function from old to new levels, so it serves directly as React's state
  // updater and sees the latest list. The state setter is stable, hence the empty dependencies.
  const changeLevels = useCallback<ChangeLevels>((apply) => setLevels(apply), [])

  // A name of spaces alone counts as missing, as trimming leaves nothing. The flag is renewed on
  // submit and not while typing, so the error stays until the next attempt. The name is passed on
  // as typed, not trimmed.
  const submit = () => {
    setIsNameMissing(!settings.name.trim())
    if (settings.name.trim()) onSave(withTemplateLevels(settings, levels))
  }
  // Called as a function, not used as a component: a component defined inside the render would be
  // a new type each time, and its input would be remounted and lose focus with each keystroke. The
  // key serves the lists that are mapped through it.
  const number = (field: NumberSetting, label: string) => (
    <WholeNumberInput
      key={field}
      label={label}
      min={0}
      value={settings[field]}
      onChange={(typed) => change({ [field]: wholeNumber(typed) })}
    />
  )
  // Switching to a format without bounty or re-entry hides those fields, but their numbers stay in
  // the settings and are handed to onSave.
  const format = settings.tournament_format
  // The level length is typed in minutes and kept in seconds: 15 becomes 900. A typed 0 falls back
  // to 20 minutes, so 1200 is stored. The same duration is given to the structure field for the
  // levels that it adds.
  return (
    <DialogForm action="Сохранить" onSubmit={submit} onCancel={onCancel} isBusy={isSaving}>
      <div className={classes.pair}>
        <TextInput
          label="Название"
          withAsterisk
          data-autofocus
          placeholder="Daily Freezeout"
          error={isNameMissing && 'Введите название'}
          value={settings.name}
          onChange={(event) => change({ name: event.currentTarget.value })}
        />
        <TextInput
          label="Описание"
          placeholder="Описание шаблона"
          value={settings.description ?? ''}
          onChange={(event) => change({ description: event.currentTarget.value })}
        />
      </div>
      <div className={classes.numbers}>
        <Select
          label="Формат"
          allowDeselect={false}
          data={FORMATS}
          value={format}
          onChange={(chosen) => chosen && change({ tournament_format: chosen as typeof format })}
        />
        {number('participation_fee', 'Buy-in (₽)')}
        {number('starting_chips', 'Стартовый стек')}
        {number('max_players', 'Макс игроков')}
        <WholeNumberInput
          label="Уровень (мин)"
          min={1}
          value={templateLevelMinutes(settings.timer_duration)}
          onChange={(typed) => change({ timer_duration: (wholeNumber(typed) || 20) * 60 })}
        />
        {isKnockout(format) && number('knockout_bounty', 'Баунти (RPS)')}
      </div>
      {allowsReentry(format) && (
        <>
          <div className={classes.numbers}>{ENTRY_FIELDS.map(([field, label]) => number(field, label))}</div>
          <Switch
            label="Дополнительный набор (Addon)"
            checked={settings.addon_enabled}
            onChange={(event) => change({ addon_enabled: event.currentTarget.checked })}
          />
          {settings.addon_enabled && (
            <div className={classes.numbers}>
              {ADDON_FIELDS.map(([field, label]) => number(field, label))}
            </div>
          )}
        </>
      )}
      <section className={classes.structure}>
        <h3>Структура блайндов</h3>
        <p>Управление уровнями и перерывами</p>
        <StructureField
          levels={levels}
          onChange={changeLevels}
          templates={blindStructures}
          added={{ duration: settings.timer_duration }}
        />
      </section>
    </DialogForm>
  )
}

/*
 * Edits a tournament template, or makes a new one, together with its blind levels. The stored row
 * is split into plain settings and an editable list of levels, which the form holds side by side
 * and joins again on submit. Changes to levels may move other settings too, so both go through one
 * update of the form. The chosen format and the addon switch decide which fields are shown.
 */
import { Select, Switch, TextInput } from '@mantine/core'
import { useCallback } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { allowsReentry, isKnockout, TOURNAMENT_FORMATS } from '../../record/formats.ts'
import { storeTournamentTemplate } from '../actions.ts'
import {
  type ChangeLevels,
  changeWithSales,
  describeFault,
  editedLevels,
  readLevels,
} from '../levels/levels.ts'
import { type StructureTemplate, type TournamentTemplate, tournamentTemplatesKey } from '../queries.ts'
import { StructureField } from '../StructureField.tsx'
import {
  NEW_TEMPLATE,
  type TemplateSettings,
  templateLevelMinutes,
  templateLevels,
  templateSettings,
  withTemplateLevels,
} from './templates.ts'

interface TournamentTemplateEditorProps {
  /** Without one a new template is made. */
  template: TournamentTemplate | undefined
  /** The club that owns it; null for the platform. */
  clubId: string | null
  blindStructures: readonly StructureTemplate[]
  onClose: () => void
}

/**
 * Maps each setting to its own name if its type is a number and to `never` otherwise, then takes
 * the union. A nullable setting such as `additional_start_level` drops out, because null does not
 * extend number.
 */
type NumberSetting = {
  [Name in keyof TemplateSettings]: TemplateSettings[Name] extends number ? Name : never
}[keyof TemplateSettings]

const FORMATS = TOURNAMENT_FORMATS.map(({ value, label }) => ({ value, label }))

const ENTRY_FIELDS: [NumberSetting, string][] = [
  ['reentry_fee', 'Реентри (₽)'],
  ['reentry_chips', 'Реентри стек'],
  ['reentry_end_level', 'Реентри до уровня'],
]

/**
 * Shown only when the format allows re-entry and the addon is switched on. Hiding these fields
 * does not clear them: their values stay in the form.
 */
const ADDON_FIELDS: [NumberSetting, string][] = [
  ['additional_fee', 'Аддон (₽)'],
  ['additional_chips', 'Аддон стек'],
  ['additional_level', 'Аддон на уровне'],
]

export function TournamentTemplateEditor({
  template,
  clubId,
  blindStructures,
  onClose,
}: TournamentTemplateEditorProps) {
  // For a template that only links to a structure, the form below starts with a copy of that
  // structure's levels.
  const stored = template ? templateSettings(template) : NEW_TEMPLATE
  const form = useSubmitForm({
    of: template?.id,
    stored: { ...stored, levels: editedLevels(templateLevels(stored, blindStructures)) },
    validate: { name: (name) => (name.trim() ? null : 'Введите название'), levels: describeFault },
    // Any levels in the form become the template's own and clear its link, even if only the name
    // was edited: a template linked to a structure of five levels is saved with five levels of its
    // own. Without levels the link stays. An existing template keeps its id, and a new one takes
    // the id the form supplies.
    submit: (_, { levels, ...settings }, id) =>
      storeTournamentTemplate(
        { ...withTemplateLevels(settings, readLevels(levels)), clan_id: clubId, id: template?.id ?? id },
        template,
      ),
    reloads: [tournamentTemplatesKey],
    done: 'Шаблон сохранён',
    onDone: onClose,
  })
  const { values: settings, set } = form
  // Works from `before` and not from the rendered values, so changes made in quick succession
  // build on each other. Returning the levels and the moved settings together keeps them in step.
  const changeLevels = useCallback<ChangeLevels>(
    (apply) =>
      set((before) => {
        const { levels, moveSales } = changeWithSales<TemplateSettings>(before.levels, apply)
        return { levels, ...moveSales(before) }
      }),
    [set],
  )
  const number = (field: NumberSetting, label: string) => (
    <WholeNumberInput key={field} label={label} min={0} {...form.field(field)} />
  )
  // Taken from the form's current values, so picking another format shows or hides fields at once.
  // The level length is stored in seconds but typed in minutes: 1200 shows as 20, typing 15 stores
  // 900, and an emptied or zero field stores 1200 again.
  const format = settings.tournament_format
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      <FieldRow least="15rem">
        <TextInput
          label="Название"
          withAsterisk
          data-autofocus
          placeholder="Daily Freezeout"
          {...form.field('name')}
        />
        <TextInput label="Описание" placeholder="Описание шаблона" {...form.field('description')} />
      </FieldRow>
      <FieldRow>
        <Select label="Формат" allowDeselect={false} data={FORMATS} {...form.field('tournament_format')} />
        {number('participation_fee', 'Buy-in (₽)')}
        {number('starting_chips', 'Стартовый стек')}
        {number('max_players', 'Макс игроков')}
        <WholeNumberInput
          label="Уровень (мин)"
          min={1}
          value={templateLevelMinutes(settings.timer_duration)}
          onChange={(typed) => set({ timer_duration: (typed || 20) * 60 })}
        />
        {isKnockout(format) && number('knockout_bounty', 'Баунти (RPS)')}
      </FieldRow>
      {allowsReentry(format) && (
        <>
          <FieldRow>{ENTRY_FIELDS.map(([field, label]) => number(field, label))}</FieldRow>
          <Switch label="Дополнительный набор (Addon)" {...form.field('addon_enabled')} />
          {settings.addon_enabled && (
            <FieldRow>{ADDON_FIELDS.map(([field, label]) => number(field, label))}</FieldRow>
          )}
        </>
      )}
      <SectionHeading level={3} title="Структура блайндов" caption="Управление уровнями и перерывами" />
      <StructureField
        levels={settings.levels}
        onChange={changeLevels}
        error={form.errors.levels}
        templates={blindStructures}
        levelSeconds={settings.timer_duration}
      />
    </SubmitForm>
  )
}

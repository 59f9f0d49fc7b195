/*
 * Draws the main fields of the tournament form and reports each edit as a partial change, keeping
 * no form state of its own. The chosen format decides whether the bounty and the re-entry and
 * add-on blocks appear, and isOver locks everything but the name, description and background.
 * Number fields share one helper, which ties together their limits, errors and conversion by field
 * name.
 */
import { Select, Switch, Textarea, TextInput } from '@mantine/core'
import type { ReactNode } from 'react'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import {
  allowsReentry,
  isKnockout,
  TOURNAMENT_FORMAT_LABELS,
  TOURNAMENT_FORMATS,
} from '../../record/formats.ts'
import classes from './BasicTab.module.css'
import { StartFields } from './StartFields.tsx'
import { TournamentBackgroundPicker } from './TournamentBackgroundPicker.tsx'
import {
  type FormErrors,
  NUMBER_FIELDS,
  type NumberField,
  switchAddon,
  type TournamentForm,
  typedNumber,
} from './tournament-form.ts'

interface BasicTabProps {
  form: TournamentForm
  /**
   * Messages by field name. They are shown as given, so the parent decides from when on errors are
   * visible.
   */
  errors: FormErrors
  /** Null for the platform's own. */
  clubId: string | null
  /** What was played and paid stays. */
  isOver: boolean
  /**
   * Takes just the changed fields. Most edits send one, while the add-on switch sends whatever
   * switchAddon returns.
   */
  onChange: (change: Partial<TournamentForm>) => void
}

/** Earlier tournaments may have a format that is no longer offered; theirs stays choosable. */
const formatChoices = (current: string) => [
  ...TOURNAMENT_FORMATS.map(({ value, label }) => ({ value, label })),
  ...(TOURNAMENT_FORMATS.some(({ value }) => value === current)
    ? []
    : [{ value: current, label: TOURNAMENT_FORMAT_LABELS[current] ?? current }]),
]

/**
 * Undefined for a format that is no longer offered; its description and category are then simply
 * left out, while formatChoices still supplies a label.
 */
const findFormat = (format: string) => TOURNAMENT_FORMATS.find(({ value }) => value === format)

export function BasicTab({ form, errors, clubId, isOver, onChange }: BasicTabProps) {
  // The field name leads to the error, the limits in NUMBER_FIELDS, the value and the change, so
  // they can't drift apart: typing 5000 into starting_chips reports typedNumber('starting_chips',
  // 5000) under that same name. It is called as a function, since a component defined in here
  // would be remounted on each render and lose focus. NUMBER_FIELDS is spread after allowNegative
  // and would win over it if it held the same property.
  const number = (
    field: NumberField,
    label: string,
    more: { note?: string; suffix?: string; isRequired?: boolean } = {},
  ) => (
    <WholeNumberInput
      label={label}
      description={more.note}
      inputWrapperOrder={['label', 'input', 'description', 'error']}
      suffix={more.suffix}
      withAsterisk={more.isRequired}
      // Such a number is refused in words when the tournament is saved.
      allowNegative={more.isRequired ?? false}
      error={errors[field]}
      {...NUMBER_FIELDS[field]}
      value={form[field]}
      onChange={(typed) => onChange({ [field]: typedNumber(field, typed) })}
    />
  )
  // A format without bounty or re-entry takes the blocks off the screen but leaves their numbers
  // in the form, so they are back when the format is.
  const format = form.tournament_format
  // Where this is false, the attribute below becomes undefined and is left out. A plain false
  // would be written to the page as the text "false", and the dialog's focus trap looks for the
  // attribute, not for its value.
  const hasKeyboard = useScreen('tablet')
  // A disabled fieldset disables the native inputs inside it, so the fields need no flag of their
  // own. There are two of them because the description and background stand in between and stay
  // editable after the end; the name is outside as well. A new field belongs inside one of them if
  // it must be fixed once the tournament is over.
  return (
    <>
      <SectionHeading
        level={3}
        title="Основные настройки"
        caption={isOver && 'Турнир завершён: изменить можно название, описание и фон'}
      />
      <FieldRow least="15rem">
        <TextInput
          label="Название мероприятия"
          withAsterisk
          placeholder="Например: Weekly Championship"
          // On a phone the keyboard would cover the templates.
          data-autofocus={hasKeyboard || undefined}
          error={errors.name}
          value={form.name}
          onChange={(event) => onChange({ name: event.currentTarget.value })}
        />
        <fieldset className={classes.settings} disabled={isOver}>
          <StartFields form={form} errors={errors} clubId={clubId} onChange={onChange} />
        </fieldset>
      </FieldRow>
      <Textarea
        label="Описание"
        placeholder="Описание мероприятия..."
        rows={3}
        value={form.description}
        onChange={(event) => onChange({ description: event.currentTarget.value })}
      />
      <TournamentBackgroundPicker
        value={form.background_image_url}
        onChange={(background_image_url) => onChange({ background_image_url })}
      />
      <fieldset className={classes.settings} disabled={isOver}>
        <FieldRow>
          {number('max_players', 'Максимум участников', { isRequired: true })}
          {number('participation_fee', 'Организационный взнос', { isRequired: true, suffix: ' ₽' })}
          {number('starting_chips', 'Стартовые фишки', { isRequired: true })}
        </FieldRow>
        <Select
          label="Формат турнира"
          placeholder="Выберите формат"
          description={findFormat(format)?.description}
          inputWrapperOrder={['label', 'input', 'description', 'error']}
          allowDeselect={false}
          data={formatChoices(format)}
          renderOption={({ option }) => (
            <span className={classes.format}>
              {option.label} <small>{findFormat(option.value)?.category}</small>
            </span>
          )}
          value={format}
          onChange={(chosen) => chosen && onChange({ tournament_format: chosen as typeof format })}
        />
        {isKnockout(format) && (
          <Block title="Баунти за нокаут">
            {number('knockout_bounty', 'RPS за каждое выбивание', {
              note: 'Фиксированное количество RPS, начисляемое игроку за каждое выбивание соперника. При реентри — новый баунти.',
            })}
          </Block>
        )}
        {allowsReentry(format) && (
          <>
            <Block title="Повторный вход (Re-entry)">
              <FieldRow>
                {number('reentry_fee', 'Стоимость', { suffix: ' ₽' })}
                {number('reentry_chips', 'Фишки')}
                {number('reentry_end_level', 'До уровня (вкл.)', {
                  note: 'Повторный вход и поздняя регистрация доступны до этого уровня',
                })}
              </FieldRow>
            </Block>
            <Block
              title="Дополнительный набор (Addon)"
              control={
                <OnOff
                  name="Дополнительный набор"
                  checked={form.addon_enabled}
                  onChange={(isOn) => onChange(switchAddon(form, isOn))}
                />
              }
            >
              {form.addon_enabled && (
                <>
                  <FieldRow>
                    {number('additional_fee', 'Стоимость', { suffix: ' ₽' })}
                    {number('additional_chips', 'Фишки')}
                    {number('additional_start_level', 'С уровня', {
                      note: 'Addon появляется с этого уровня',
                    })}
                    {number('additional_level', 'До уровня (вкл.)', {
                      note: 'Addon доступен до этого уровня',
                    })}
                  </FieldRow>
                  <SectionHeading
                    level={4}
                    title="Двойной аддон (x2)"
                    caption="Игрок может взять x2 фишек за x2 стоимость"
                  >
                    <OnOff
                      name="Двойной аддон (x2)"
                      checked={form.additional_x2_enabled}
                      onChange={(additional_x2_enabled) => onChange({ additional_x2_enabled })}
                    />
                  </SectionHeading>
                </>
              )}
            </Block>
          </>
        )}
      </fieldset>
    </>
  )
}

/**
 * Frames a group of fields one heading level below the tab's own title. The optional control sits
 * in the card's header, so the add-on can be switched on again while its body is empty.
 */
const Block = ({ title, control, children }: { title: string; control?: ReactNode; children: ReactNode }) => (
  <Card title={title} level={4} actions={control}>
    {children}
  </Card>
)

/**
 * The state is the caller's: `checked` comes from the form, and a click changes nothing until the
 * form has taken the new value.
 */
interface OnOffProps {
  name: string
  checked: boolean
  onChange: (checked: boolean) => void
}

/**
 * The visible label changes between on and off, so the fixed name goes into aria-label; otherwise
 * a screen reader would announce the state but not what is being switched.
 */
const OnOff = ({ name, checked, onChange }: OnOffProps) => (
  <Switch
    aria-label={name}
    label={checked ? 'Вкл' : 'Выкл'}
    checked={checked}
    onChange={(event) => onChange(event.currentTarget.checked)}
  />
)

/*
 * Shows a fixed set of stored settings as one form in two cards. The fields are declared as rows
 * of Field objects, and their keys make up KEYS, from which the stored values are gathered and by
 * which isOfPlatform recognises a setting. A field added to one of the groups is therefore drawn,
 * loaded and kept out of the free settings without further changes.
 */
import { TextInput } from '@mantine/core'
import type { HTMLInputTypeAttribute } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { nameSites, SITE_NAMES, UNNAMED } from '@/core/site/platform-name.ts'
import type { SiteMode } from '@/core/site/site-mode.ts'
import { OPERATOR, type Operator } from '@/marketing/legal/operator.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { saveTexts } from './actions.ts'
import { type CmsSetting, SETTINGS_KEY } from './queries.ts'

interface Field {
  /**
   * The setting_key under which the value is stored, and also the field's name in the form.
   */
  key: string
  label: string
  placeholder?: string
  type?: HTMLInputTypeAttribute
  /**
   * The limit handed to the form's field; 300 where none is given.
   */
  longest?: number
}

/**
 * Joins the OPERATOR prefix to a member's name to get the stored key. keyof Operator lets the
 * compiler refuse a name that the operator doesn't have.
 */
const detail = (name: keyof Operator, label: string, more: Partial<Field> = {}): Field => ({
  key: OPERATOR + name,
  label,
  ...more,
})

/**
 * The placeholder shows the name that UNNAMED holds for this mode while the field is empty.
 */
const name = (mode: SiteMode, label: string): Field => ({
  key: SITE_NAMES[mode],
  label,
  placeholder: UNNAMED[mode],
  longest: 40,
})

/**
 * A single row, while the two groups below are lists of rows; that is why it is wrapped or spread
 * differently where they are joined.
 */
const NAMES = [name('platform', 'Название платформы'), name('aggregator', 'Название портала клубов')]
const CONTACTS = [
  [detail('phone', 'Телефон', { type: 'tel' }), detail('email', 'Email', { type: 'email' })],
  [detail('site', 'Адрес сайта', { placeholder: 'Тот, по которому открыта страница' })],
]
const DETAILS = [
  [detail('name', 'ФИО индивидуального предпринимателя')],
  [detail('address', 'Юридический адрес')],
  [detail('inn', 'ИНН'), detail('ogrn', 'ОГРН')],
  [detail('account', 'Расчётный счёт и банк')],
  [detail('correspondent_account', 'Корреспондентский счёт'), detail('bik', 'БИК')],
  [detail('price', 'Стоимость участия', { placeholder: '500 (пятьсот) рублей' })],
]

/**
 * Has to cover each field that is drawn: one missing here would get no stored value and would also
 * turn up among the free settings.
 */
const KEYS = [...NAMES, ...CONTACTS.flat(), ...DETAILS.flat()].map(({ key }) => key)

/** What this form keeps needs no card of its own among the free settings. */
export const isOfPlatform = ({ setting_key }: CmsSetting) => KEYS.includes(setting_key)

/** What the platform and its portal are called, and who answers for them. */
export function PlatformSettings({ settings }: { settings: readonly CmsSetting[] }) {
  // A setting without a row and one with a null value both read as '', so each key has a text to
  // compare changes with.
  const read = (key: string) => settings.find(({ setting_key }) => setting_key === key)?.setting_value ?? ''
  const form = useSubmitForm({
    stored: Object.fromEntries(KEYS.map((key) => [key, read(key)])),
    submit: saveTexts,
    reloads: [SETTINGS_KEY, ['operator']],
    done: 'Настройки сохранены',
    failed: 'Не удалось сохранить настройки',
    // Runs after a save and hands over the new names through a lookup by setting key.
    onDone: (_, values) => nameSites((key) => values[key]),
  })
  // The key and the limit are taken out before the spread: React needs the key itself, and the
  // limit belongs to form.field, not to the input. A row is identified by its first field, so no
  // two rows may begin with the same one.
  const rows = (fields: Field[][]) =>
    fields.map((row) => (
      <FieldRow key={row[0]?.key} least="14rem">
        {row.map(({ key, longest = 300, ...field }) => (
          <TextInput key={key} {...field} {...form.field(key, longest)} />
        ))}
      </FieldRow>
    ))
  // Saving stays blocked until something differs from what is stored.
  return (
    <SubmitForm form={form} action="Сохранить" isBlocked={!form.isChanged}>
      <Card
        title="Названия и контакты"
        caption="Названия стоят на всех страницах и в письмах: открытые покажут новое, когда их загрузят снова. Контакты — в оферте и политике конфиденциальности"
      >
        {rows([NAMES, ...CONTACTS])}
      </Card>
      <Card title="Кто отвечает за сайт" caption="С ним игроки заключают договор оферты">
        {rows(DETAILS)}
      </Card>
    </SubmitForm>
  )
}

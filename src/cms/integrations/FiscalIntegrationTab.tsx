/*
 * Edits the settings of the receipt service, and shows receipts and tests beside them.
 * `FiscalIntegrationTab` waits for the stored settings, and `Settings` then builds one form over
 * them. The switch in the heading and the first two tabs all write into that form, so either save
 * button submits them together. The tests get both the stored settings and the form's current
 * values, while the receipts tab takes nothing from the form.
 */
import { Badge, Group, Select, Stack, Switch, Textarea, TextInput, type TextInputProps } from '@mantine/core'
import type { ReactNode } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useSellsDiamonds } from '@/profile/wallet/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { FiscalReceipts } from './FiscalReceipts.tsx'
import { FiscalTests } from './FiscalTests.tsx'
import {
  changeFiscal,
  describeAutomatic,
  FISCAL_KEY,
  type FiscalValues,
  hasKey,
  type StoredFiscal,
  TAX_SYSTEMS,
  useFiscal,
  valuesOfFiscal,
} from './fiscal.ts'

/**
 * Limits both INN fields, the organisation's among the API settings and the cashier's among the
 * details of the organisation.
 */
const LONGEST_INN = 12

/** What stands on a receipt. */
const ORGANISATION: readonly Field[] = [
  { name: 'organization_name', label: 'Название организации', placeholder: 'ООО «Полночь»' },
  { name: 'organization_email', label: 'Email организации', placeholder: 'info@example.com', type: 'email' },
  { name: 'organization_phone', label: 'Телефон', placeholder: '+7 (xxx) xxx-xx-xx', type: 'tel' },
  { name: 'cashier_inn', label: 'ИНН кассира', placeholder: 'ИНН кассира', longest: LONGEST_INN },
]

/**
 * Describes a text field as data, so that `Settings` can draw the whole group with one loop. The
 * picked props go straight to `TextInput`.
 */
interface Field extends Pick<TextInputProps, 'label' | 'placeholder' | 'type'> {
  /**
   * Tied to the form's values: a field that the settings don't have fails to compile.
   */
  name: keyof FiscalValues
  /**
   * Left out, it becomes 200 in `Settings`. There it is also taken out of the remaining props, so
   * it goes to `form.field` and not to the input: `cashier_inn` gets 12, `organization_name` 200.
   */
  longest?: number
}

/** The service that registers receipts for payments. */
export default function FiscalIntegrationTab() {
  // Until this has data the plain heading is drawn here, so the page has its title while loading
  // and after a failure. Afterwards `Settings` draws its own, because the badge and the switch in
  // it need the form.
  const query = useFiscal()
  return (
    <Stack gap="lg">
      {query.data === undefined && <Heading />}
      <QueryState query={query} failed="Не удалось загрузить настройки Orange Data" isEmpty={() => false}>
        {(stored) => <Settings stored={stored} />}
      </QueryState>
    </Stack>
  )
}

/**
 * Shared by both states so that the title doesn't change when the settings arrive; `children` are
 * the controls on its side.
 */
const Heading = ({ children }: { children?: ReactNode }) => (
  <SectionHeading
    level={1}
    title="Orange Data - Фискализация"
    caption="Настройка онлайн-кассы и фискализации платежей"
  >
    {children}
  </SectionHeading>
)

/**
 * Mounted once the settings have been read, so the form never begins with made-up values that a
 * save could store.
 */
function Settings({ stored }: { stored: StoredFiscal }) {
  // `afterwards` names empty strings for the two keys, which fits their hints: an empty field
  // means that the stored key stays. The inputs therefore can't tell whether a key exists, and
  // `storedHint` has to say so.
  const form = useSubmitForm({
    stored: valuesOfFiscal(stored),
    afterwards: { api_key: '', sign_key: '' },
    // `changeFiscal` gets the stored settings as well as the changes and the full values, so it
    // can compare what was there with what is wanted.
    submit: (changes, values) => changeFiscal(stored, changes, values),
    reloads: [FISCAL_KEY],
    // The write may succeed and still return a problem. Its text then takes the place of the usual
    // sentence, under the same title that says the settings were saved.
    done: (problem) => ['Настройки сохранены', problem ?? 'Конфигурация Orange Data успешно обновлена'],
    failed: 'Не удалось сохранить настройки',
  })
  // Undefined until the answer is there, and passed on like that to `describeAutomatic`, which
  // words the hint for automatic receipts.
  const { data: isSelling } = useSellsDiamonds()
  // The unsaved value: the badge turns as soon as the switch is moved, though the service's stored
  // setting changes with the next save.
  const { enabled } = form.values
  // Without a stored key there is no sentence, and the field appears without a description.
  const storedHint = (name: 'api_key' | 'sign_key') =>
    hasKey(stored, name) && 'Ключ сохранён. Оставьте поле пустым, чтобы он остался'
  // Both editing tabs wrap the same `form` in a `SubmitForm` of their own. The switch in the
  // heading lies outside of them, so moving it submits nothing; it waits for a save from either
  // tab.
  return (
    <>
      <Heading>
        <Group gap="sm">
          <Badge color={enabled ? 'live' : 'gray'}>{enabled ? 'Активна' : 'Неактивна'}</Badge>
          <Switch aria-label="Фискализация включена" {...form.field('enabled')} />
        </Group>
      </Heading>
      <PanelTabs
        label="Фискализация"
        tabs={[
          {
            id: 'settings',
            label: 'Настройки',
            content: (
              <SubmitForm form={form} action="Сохранить настройки" busyAction="Сохранение...">
                <Card title="API Настройки">
                  <FieldRow least="14rem">
                    <TextInput
                      type="password"
                      label="API Key"
                      description={storedHint('api_key')}
                      placeholder="Введите API ключ Orange Data"
                      autoComplete="new-password"
                      {...form.field('api_key')}
                    />
                    <TextInput
                      type="password"
                      label="Sign Key (Ключ подписи)"
                      description={storedHint('sign_key')}
                      placeholder="Введите ключ подписи"
                      autoComplete="new-password"
                      {...form.field('sign_key')}
                    />
                    <TextInput
                      label="ИНН"
                      placeholder="ИНН организации"
                      inputMode="numeric"
                      {...form.field('inn', LONGEST_INN)}
                    />
                    <TextInput
                      label="Группа (Group)"
                      placeholder="Группа устройств"
                      {...form.field('group', 100)}
                    />
                  </FieldRow>
                </Card>
                <Card title="Параметры фискализации">
                  <Select
                    label="Система налогообложения"
                    data={TAX_SYSTEMS}
                    allowDeselect={false}
                    {...form.field('tax_system')}
                  />
                  <Switch
                    label="Автоматическая фискализация"
                    description={`Автоматически отправлять чеки при оплате: один на каждую покупку алмазов. ${describeAutomatic(form.values, isSelling)}`}
                    {...form.field('auto_fiscalization')}
                  />
                  <Switch
                    label="Тестовый режим"
                    description="Использовать тестовую среду Orange Data"
                    {...form.field('test_mode')}
                  />
                  <TextInput
                    label="Webhook URL"
                    description="URL для получения уведомлений о статусе чеков"
                    placeholder="https://example.com/webhooks/orange-data"
                    {...form.field('webhook_url', 500)}
                  />
                </Card>
              </SubmitForm>
            ),
          },
          {
            id: 'organisation',
            label: 'Организация',
            content: (
              <SubmitForm form={form} action="Сохранить настройки" busyAction="Сохранение...">
                <Card title="Данные организации">
                  <FieldRow least="14rem">
                    {ORGANISATION.map(({ name, longest = 200, ...field }) => (
                      <TextInput key={name} {...field} {...form.field(name, longest)} />
                    ))}
                  </FieldRow>
                  <Textarea
                    label="Адрес организации"
                    placeholder="Москва, ул. Примерная, 1"
                    rows={3}
                    {...form.field('organization_address', 500)}
                  />
                  <TextInput
                    label="ФИО кассира"
                    placeholder="Иванова Мария Петровна"
                    {...form.field('cashier_name', 200)}
                  />
                </Card>
              </SubmitForm>
            ),
          },
          { id: 'receipts', label: 'Чеки', content: <FiscalReceipts /> },
          {
            id: 'tests',
            label: 'Тестирование',
            content: <FiscalTests stored={stored} values={form.values} />,
          },
        ]}
      />
    </>
  )
}

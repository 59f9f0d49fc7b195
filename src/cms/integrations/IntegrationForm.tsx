/*
 * Edits one integration record, or makes a new one from optional defaults. The starting values
 * come from the record first, then from the defaults, then from plain fallbacks. The form tracks
 * changes against them, and submitting chooses between changing and adding by whether a record was
 * given. After saving, the caller learns the saved type through `onClose`.
 */
import { Select, Switch, TextInput } from '@mantine/core'
import type { Json } from '@/core/backend/database.types.ts'
import { JsonField } from '@/core/forms/JsonField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import {
  addIntegration,
  type CmsIntegration,
  changeIntegration,
  INTEGRATION_TYPES,
  INTEGRATIONS_KEY,
} from './integrations.ts'

/**
 * What a new record starts from. `keys` holds names only; the form gives each an empty value to be
 * filled in.
 */
export interface IntegrationDefaults {
  name?: string
  type: CmsIntegration['integration_type']
  config?: { [setting: string]: Json }
  keys?: readonly string[]
}

interface IntegrationFormProps {
  integration?: CmsIntegration
  defaults?: IntegrationDefaults
  /**
   * Called with the saved type after a save, and with nothing on cancel, so the caller can tell
   * the two apart.
   */
  onClose: (savedType?: string) => void
}

/** Credentials go out and never come back: of the stored ones only the names stand here. */
export function IntegrationForm({ integration, defaults, onClose }: IntegrationFormProps) {
  // A stored record gives its own key names, and the defaults are then ignored. With keys
  // `shop_id` and `secret_key` the field starts as `{"shop_id": "", "secret_key": ""}`.
  const keys = integration ? Object.keys(integration.api_keys as object) : (defaults?.keys ?? [])
  const form = useSubmitForm({
    of: integration?.id,
    stored: {
      integration_name: integration?.integration_name ?? defaults?.name ?? '',
      integration_type: integration?.integration_type ?? defaults?.type ?? 'bot',
      config: (integration?.config ?? defaults?.config ?? {}) as { [setting: string]: Json },
      api_keys: Object.fromEntries(keys.map((name) => [name, ''])) as Json,
      is_active: integration?.is_active ?? false,
    },
    validate: { integration_name: (name) => (name.trim() ? null : 'Введите название') },
    // An existing record sends only what was changed, so untouched credentials, which are blank
    // here, aren't sent at all. A new one sends all values with the form's id.
    submit: (changes, values, id) =>
      integration ? changeIntegration(integration.id, changes) : addIntegration({ ...values, id }),
    reloads: [INTEGRATIONS_KEY],
    done: ['Успешно', integration ? 'Интеграция обновлена' : 'Интеграция создана'],
    failed: 'Не удалось сохранить интеграцию',
    // The type comes from the submitted values and not from `integration`, since it may have been
    // changed in this very form.
    onDone: (_, { integration_type }) => onClose(integration_type),
  })
  // Both JSON fields may hand back nothing; `?? {}` then keeps an object in the form, which
  // `Object.keys` elsewhere relies on. An existing record can't be saved until something changes,
  // while a new one can be saved with its defaults as they are.
  const { config, api_keys } = form.values
  return (
    <SubmitForm
      form={form}
      action="Сохранить"
      onCancel={() => onClose()}
      isBlocked={integration && !form.isChanged}
    >
      <FieldRow least="14rem">
        <TextInput
          label="Название"
          placeholder="Название интеграции"
          {...form.field('integration_name', 100)}
        />
        <Select
          label="Тип"
          data={INTEGRATION_TYPES.map(({ value, label }) => ({ value, label }))}
          allowDeselect={false}
          {...form.field('integration_type')}
        />
      </FieldRow>
      <JsonField
        label="API ключи (JSON)"
        description="Сохранённые значения сюда не возвращаются. Пустое значение оставляет сохранённое"
        rows={4}
        value={api_keys as object}
        onChange={(keys) => form.set({ api_keys: (keys ?? {}) as Json })}
      />
      <JsonField
        label="Конфигурация (JSON)"
        rows={4}
        value={config}
        onChange={(config) => form.set({ config: (config ?? {}) as { [setting: string]: Json } })}
      />
      <Switch label="Активна" {...form.field('is_active')} />
    </SubmitForm>
  )
}

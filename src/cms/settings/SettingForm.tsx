/*
 * Edits one setting, or creates one when none is given. Both cases share one set of form values;
 * the presence of a setting decides the starting values, the visible fields and the action called
 * on submit. The value has an editor that follows the chosen type, but it is held as text
 * throughout. The form closes through onClose, which gets a category only after a save.
 */
import { Select, Switch, TextInput } from '@mantine/core'
import { PictureField } from '@/core/files/PictureField.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { addSetting, changeSetting, type SettingValues } from './actions.ts'
import { type CmsSetting, SETTINGS_KEY } from './queries.ts'
import { SETTING_CATEGORIES, SETTING_TYPES, type SettingCategory } from './settings.ts'

interface SettingFormProps {
  /** A stored one keeps its category and its type. */
  setting?: CmsSetting
  /**
   * Preselected for a new setting; not looked at when a stored one is edited.
   */
  category?: SettingCategory
  /** With the category of what was saved. */
  onClose: (saved?: string) => void
}

/**
 * Starting values of a new setting; the category gives way to the one passed in.
 */
const EMPTY: SettingValues = {
  setting_key: '',
  setting_value: '',
  setting_type: 'text',
  category: 'general',
  description: '',
  is_public: true,
}

export function SettingForm({ setting, category, onClose }: SettingFormProps) {
  // Null values and descriptions become '', since the inputs hold text. Without this, an untouched
  // empty field could count as different from the stored one.
  const form = useSubmitForm({
    of: setting?.id,
    stored: setting
      ? {
          setting_key: setting.setting_key,
          setting_value: setting.setting_value ?? '',
          setting_type: setting.setting_type,
          category: setting.category,
          description: setting.description ?? '',
          is_public: setting.is_public,
        }
      : { ...EMPTY, category: category ?? EMPTY.category },
    validate: { setting_key: (key) => (key.trim() ? null : 'Введите ключ') },
    // An edit sends the changed fields alone, so the others keep what is stored. A new setting
    // sends all its values together with the id that the form supplies.
    submit: (changes, values, id) =>
      setting ? changeSetting(setting.id, changes) : addSetting({ ...values, id }),
    reloads: [SETTINGS_KEY],
    done: setting ? 'Настройка обновлена' : 'Настройка создана',
    failed: 'Не удалось сохранить настройку',
    // The category comes from the saved values, so a new setting reports the one chosen in the
    // form, even if another was preselected.
    onDone: (_, { category }) => onClose(category),
  })
  // An edit can be saved only once something has changed. A new setting isn't blocked this way;
  // the check of its key holds back an empty one. Cancelling calls onClose without an argument,
  // which tells it from a save.
  return (
    <SubmitForm
      form={form}
      action="Сохранить"
      isBlocked={Boolean(setting) && !form.isChanged}
      onCancel={() => onClose()}
    >
      <FieldRow>
        <TextInput label="Ключ" placeholder="site_title..." {...form.field('setting_key', 100)} />
        {!setting && (
          <Select
            label="Категория"
            data={SETTING_CATEGORIES.map(({ value, label }) => ({ value, label }))}
            allowDeselect={false}
            {...form.field('category')}
          />
        )}
        {!setting && (
          <Select
            label="Тип"
            data={[...SETTING_TYPES]}
            allowDeselect={false}
            {...form.field('setting_type')}
          />
        )}
      </FieldRow>
      <TextInput label="Описание" placeholder="Описание..." {...form.field('description', 500)} />
      <SettingValueEditor
        type={form.values.setting_type}
        value={form.values.setting_value}
        onChange={(setting_value) => form.set({ setting_value })}
      />
      {!setting && <Switch label="Публичная" {...form.field('is_public')} />}
    </SubmitForm>
  )
}

interface SettingValueEditorProps {
  /**
   * Comes from the form's current values, so choosing another type for a new setting swaps the
   * editor at once while the text typed so far stays.
   */
  type: string
  value: string
  onChange: (value: string) => void
}

/** Whatever its type, a value is stored as the text that was typed. */
function SettingValueEditor({ type, value, onChange }: SettingValueEditorProps) {
  // Only the exact text 'true' counts as on; '' and anything else show as off. The switch writes
  // 'true' or 'false', and until it is touched the value remains as it was.
  if (type === 'boolean')
    return (
      <Switch
        label="Включено"
        checked={value === 'true'}
        onChange={({ currentTarget }) => onChange(String(currentTarget.checked))}
      />
    )
  // The value is a single text here as well, which the picture field shows and replaces.
  if (type === 'image')
    return (
      <PictureField
        label="Значение"
        addressPlaceholder="Значение настройки"
        place={{ bucket: 'gallery', folder: 'settings' }}
        value={value}
        onChange={onChange}
      />
    )
  // Serves all remaining types. For a number it merely asks touch devices for a decimal keyboard;
  // the text isn't checked or converted.
  return (
    <TextInput
      label="Значение"
      placeholder="Значение настройки"
      inputMode={type === 'number' ? 'decimal' : undefined}
      value={value}
      onChange={({ currentTarget }) => onChange(currentTarget.value)}
    />
  )
}

/*
 * Lets somebody set up a cash table and stores it as a new row in poker_tables. The form starts
 * from CREATE_TABLE_DEFAULTS and is drawn from TABLE_SECTIONS, so what fields there are, and how
 * they depend on each other, is decided in create-table.ts. The form's values go into the insert
 * as they are, which means that the names of its fields must be names of columns.
 */
import { NativeSelect, Stack, Switch, TextInput } from '@mantine/core'
import { type UseFormReturnType, useForm } from '@mantine/form'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { changedRows } from '@/core/writing/write.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { DecimalInput } from '@/ui/inputs/DecimalInput.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import {
  CREATE_TABLE_DEFAULTS,
  type CreateTableForm,
  checkTable,
  SEATS,
  TABLE_SECTIONS,
  type TableField,
} from './create-table.ts'

interface CreateTableDialogProps {
  opened: boolean
  onClose: () => void
}

/** Closed without a table, it opens with what was typed. */
export default function CreateTableDialog({ opened, onClose }: CreateTableDialogProps) {
  // Held here, above EditorDialog, so that the values don't depend on whether the dialog keeps its
  // content while closed. They go back to the defaults once a table is stored.
  const typed = useForm({
    initialValues: CREATE_TABLE_DEFAULTS,
    validate: checkTable,
    clearInputErrorOnChange: true,
  })
  return (
    <EditorDialog
      opened={opened}
      onClose={onClose}
      title="Создать новый стол"
      text="Настройте параметры покерного стола"
    >
      <TableSettings typed={typed} onClose={onClose} />
    </EditorDialog>
  )
}

// Without the form's id: what was corrected while it was stored is another table, since nobody can change the settings of one.
const createCashTable = (form: CreateTableForm) =>
  changedRows(
    backendClient
      .from('poker_tables')
      .insert({ ...form, game_type: 'holdem', table_type: 'cash', status: 'waiting' }),
  )

interface TableSettingsProps {
  typed: UseFormReturnType<CreateTableForm>
  onClose: () => void
}

function TableSettings({ typed, onClose }: TableSettingsProps) {
  const form = useSubmitForm({
    stored: CREATE_TABLE_DEFAULTS,
    form: typed,
    isFleeting: true,
    submit: (_, values) => createCashTable(values),
    reloads: [['poker tables'], ['poker totals']],
    done: (_, { name }) => ['Стол успешно создан', name],
    failed: 'Ошибка при создании стола',
    onStored: typed.reset,
    onDone: onClose,
  })

  // Picks the input for a field: by name for the two special ones, otherwise by the type of its
  // default value.
  const draw = ({ name, label, placeholder, isNeverZero, hasFraction, needs }: TableField) => {
    const field = form.field(name)
    // A field that needs another is disabled while that other one is off, zero or empty.
    const shared = { label, placeholder, disabled: Boolean(needs && !form.values[needs]) }
    if (name === 'name') return <TextInput key={name} {...shared} {...field} />
    // The select works with strings while the form holds a number, so 6 goes in as '6' and comes
    // back as 6.
    if (name === 'max_players')
      return (
        <NativeSelect
          key={name}
          {...shared}
          size="md"
          data={SEATS}
          value={String(field.value)}
          onChange={(event) => field.onChange(Number(event.currentTarget.value))}
        />
      )
    // The default decides, so a new switch needs a real true or false among the defaults.
    if (typeof CREATE_TABLE_DEFAULTS[name] === 'boolean')
      return <Switch key={name} {...shared} {...field} my="auto" />
    const Input = hasFraction ? DecimalInput : WholeNumberInput
    // A field that is never zero jumps back to its default when it gets 0; in the others 0 stays.
    return (
      <Input
        key={name}
        {...shared}
        {...field}
        onChange={(value: number) => field.onChange(value || (isNeverZero ? CREATE_TABLE_DEFAULTS[name] : 0))}
      />
    )
  }
  // A hidden field appears only while the one it needs is on. Fields that aren't hidden keep their
  // place and are merely disabled.
  return (
    <SubmitForm form={form} action="Создать" busyAction="Создание…" onCancel={onClose}>
      {TABLE_SECTIONS.map(({ title, fields }) => (
        <Stack key={title} gap="sm" role="group" aria-label={title}>
          <SectionHeading level={3} title={title} />
          <FieldRow>
            {fields.filter(({ isHidden, needs }) => !isHidden || (needs && form.values[needs])).map(draw)}
          </FieldRow>
        </Stack>
      ))}
    </SubmitForm>
  )
}

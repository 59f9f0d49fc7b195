/*
 * Binds a switch and a row of choices to one named text of the look form each; both show the
 * form's value and keep none themselves.
 */
import { Input, Switch } from '@mantine/core'
import { Choices } from '@/ui/inputs/Choices.tsx'
import type { LookForm, LookText } from './use-look-form.ts'

interface FieldProps {
  form: LookForm
  name: LookText
  label: string
}

export const LookSwitch = ({ form, name, label, description }: FieldProps & { description?: string }) => (
  <Switch
    label={label}
    description={description}
    checked={form.values[name] !== 'false'}
    onChange={({ currentTarget }) => form.set({ [name]: String(currentTarget.checked) })}
  />
)

interface LookChoiceProps extends FieldProps {
  options: readonly { value: string; label: string }[]
}

/**
 * The chosen value is stored as it is. No option is marked here as a default, so the form has to
 * supply one.
 */
export const LookChoice = ({ form, name, label, options }: LookChoiceProps) => (
  <Input.Wrapper label={label} labelElement="div">
    <Choices
      label={label}
      options={options}
      value={form.values[name]}
      onChange={(value) => form.set({ [name]: value })}
    />
  </Input.Wrapper>
)

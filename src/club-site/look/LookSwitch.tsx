/*
 * Shows a stored text as a switch and writes it back as 'true' or 'false'; any text but 'false',
 * even an empty one, is on.
 */
import { Switch } from '@mantine/core'
import type { LookForm, LookText } from './use-look-form.ts'

interface LookSwitchProps {
  form: LookForm
  name: LookText
  label: string
  description?: string
}

/** A switch whose state is stored as a text. */
export const LookSwitch = ({ form, name, label, description }: LookSwitchProps) => (
  <Switch
    label={label}
    description={description}
    checked={form.values[name] !== 'false'}
    onChange={({ currentTarget }) => form.set({ [name]: String(currentTarget.checked) })}
  />
)

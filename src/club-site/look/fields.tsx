import { Input, Switch } from '@mantine/core'
import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { pickTabs } from '@/core/panel/tabs.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import type { LookForm, LookText } from './use-look-form.ts'

/** What a club's sidebar offers, and where its buttons may lead. */
export const DESKTOP_SECTIONS = pickTabs(CLUB_APP_TABS, [
  'home',
  'tournaments',
  'results',
  'rating',
  'profile',
  'about',
])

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

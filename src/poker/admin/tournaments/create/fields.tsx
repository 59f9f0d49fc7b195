/*
 * Connects number boxes and checkboxes to the tournament form by field name, so the tabs needn't
 * wire values, errors and changes themselves.
 */
import { Checkbox } from '@mantine/core'
import type { ReactNode } from 'react'
import type { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { type NumberField, type SwitchField, type TournamentForm, typedNumber } from './tournament-form.ts'

/**
 * Taken from the hook's own return type, so the tabs follow it when the hook changes.
 */
export interface TabProps {
  form: ReturnType<typeof useSubmitForm<TournamentForm, unknown>>
}

interface NumberProps extends TabProps {
  /**
   * Limited to fields that hold numbers, which `typedNumber` needs to look up a usual value.
   */
  name: NumberField
  label: string
  note?: ReactNode
  placeholder?: string
}

export function NumberBox({ form, name, note, ...props }: NumberProps) {
  // The handler must come after `{...field}`, or the spread would put the plain one back. An
  // emptied `max_players` then becomes 9 in the form, while an emptied `buy_in` becomes 0.
  const field = form.field(name)
  return (
    <WholeNumberInput
      {...props}
      description={note}
      inputWrapperOrder={['label', 'input', 'description', 'error']}
      {...field}
      onChange={(typed) => field.onChange(typedNumber(name, typed))}
    />
  )
}

interface TickProps extends TabProps {
  name: SwitchField
  label: string
  note?: string
}

export const Tick = ({ form, name, label, note }: TickProps) => (
  <Checkbox label={label} description={note} {...form.field(name)} />
)

/*
 * The shared form behind both credit dialogs: one whole-number field, a check that it is above
 * zero, and the sending. The calling dialog creates the amount with `useAmount` and passes it in
 * as `kept`, which lets it show or change the number outside the field. `AmountForm` hands that
 * object to `useSubmitForm` together with the caller's `ask`, `send` and `done`.
 */
import { type UseFormReturnType, useForm } from '@mantine/form'
import type { ReactNode } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { CREDIT_RELOADS } from './actions.ts'

interface Amount extends Record<string, unknown> {
  amount: number
}

/** An amount that a dialog still knows when it opens again. */
export const useAmount = (amount: number) =>
  useForm<Amount>({
    initialValues: { amount },
    validate: { amount: (amount) => (amount > 0 ? null : 'Укажите корректную сумму') },
    clearInputErrorOnChange: true,
  })

/**
 * Passed as `stored`. Zero is an amount that the validation in `useAmount` refuses.
 */
const NOTHING: Amount = { amount: 0 }

interface AmountFormProps {
  kept: UseFormReturnType<Amount>
  label: string
  placeholder: string
  action: string
  failed: string
  /** Asked before it is sent. */
  ask?: (amount: number) => Promise<boolean>
  /** Answers how many balances have changed. */
  send: (amount: number) => Promise<number>
  done: (amount: number, changed: number) => string
  onClose: () => void
  /** Below the field. */
  children: ReactNode
}

export function AmountForm(props: AmountFormProps) {
  const { kept, label, placeholder, action, failed, ask, send, done, onClose, children } = props
  const form = useSubmitForm({
    of: action,
    stored: NOTHING,
    form: kept,
    isFleeting: true,
    ask: ask && ((_, { amount }) => ask(amount)),
    submit: (_, { amount }) => send(amount),
    reloads: CREDIT_RELOADS,
    // The result comes first here, while the caller's `done` takes the amount first. Both are
    // numbers, so the compiler would not notice if they were swapped.
    done: (changed, { amount }) => done(amount, changed),
    failed,
    onDone: onClose,
  })
  return (
    <SubmitForm form={form} action={action} onCancel={onClose}>
      <WholeNumberInput label={label} placeholder={placeholder} {...form.field('amount')} />
      {children}
    </SubmitForm>
  )
}

/*
 * Asks for an email and has `sendResetLetter` post a link to it, then gives way to a notice that
 * names the address. The fields live in the form that `AuthPage` shares, so an email typed at
 * sign-in is already filled in here.
 */
import { TextInput } from '@mantine/core'
import { MailCheck } from 'lucide-react'
import { useState } from 'react'
import { EmptyState } from '@/ui/States.tsx'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { sendResetLetter } from './email-accounts.ts'

interface ForgotFormProps {
  shared: AccountForm
  /** The page to come back to with the new password. */
  next: string | null
}

export function ForgotForm({ shared, next }: ForgotFormProps) {
  // Null while the form is shown; an address switches to the notice.
  const [sentTo, setSentTo] = useState<string | null>(null)
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    submit: async (_, { email }) => {
      await sendResetLetter(email, next)
      // Set after the await, so a rejected `sendResetLetter` leaves the form standing.
      setSentTo(email)
    },
    failed: 'Ошибка отправки письма',
  })
  if (sentTo)
    return (
      <EmptyState
        icon={MailCheck}
        title="Письмо отправлено"
        text={`Проверьте ${sentTo} и перейдите по ссылке.`}
      />
    )
  return (
    <SubmitForm form={form} action="Отправить ссылку" busyAction="Отправка...">
      <TextInput
        label="Email"
        description="Введите email — мы отправим ссылку для сброса пароля."
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.field('email')}
      />
    </SubmitForm>
  )
}

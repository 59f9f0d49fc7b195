import { TextInput } from '@mantine/core'
import { MailCheck } from 'lucide-react'
import { useState } from 'react'
import { EmptyState } from '@/ui/States.tsx'
import type { AccountForm } from './account-form.ts'
import { sendResetLetter } from './email-accounts.ts'
import { SubmitForm } from './SubmitForm.tsx'

export function ForgotForm({ form }: { form: AccountForm }) {
  const [sentTo, setSentTo] = useState<string | null>(null)
  const { email } = form.values
  if (sentTo)
    return (
      <EmptyState
        icon={MailCheck}
        title="Письмо отправлено"
        text={`Проверьте ${sentTo} и перейдите по ссылке.`}
      />
    )
  return (
    <SubmitForm
      action={async () => {
        await sendResetLetter(email)
        setSentTo(email)
      }}
      failed="Ошибка отправки письма"
      label="Отправить ссылку"
      busyLabel="Отправка..."
    >
      <TextInput
        label="Email"
        description="Введите email — мы отправим ссылку для сброса пароля."
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.getInputProps('email')}
      />
    </SubmitForm>
  )
}

import { Button, PasswordInput, Stack, Text, TextInput } from '@mantine/core'
import { useState } from 'react'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { addEmail } from '../email-accounts.ts'
import { checkEmail, checkNewPassword } from './checks.ts'

interface AddEmailFormProps {
  action: string
  isChange?: boolean
  onAdded?(): void
}

export default function AddEmailForm({ action, isChange, onAdded }: AddEmailFormProps) {
  const [sentTo, setSentTo] = useState<string>()
  const form = useSubmitForm({
    stored: { email: '', password: '' },
    isFleeting: true,
    validate: { email: checkEmail, password: isChange ? () => null : checkNewPassword },
    submit: (_, { email, password }) =>
      addEmail(isChange ? { email } : { email, password }, 'Этот email уже занят'),
    onDone(waitsForLetter, { email }) {
      setSentTo(waitsForLetter ? email : undefined)
      if (!waitsForLetter) onAdded?.()
    },
    done: (waitsForLetter) =>
      waitsForLetter ? undefined : ['Игрок сохранён', 'Входите с этим email на любом устройстве'],
    failed: 'Не удалось сохранить email',
  })
  if (sentTo)
    return (
      <Stack align="start" gap="sm">
        <Text role="status" style={{ overflowWrap: 'anywhere' }}>
          Откройте ссылку из письма, которое ушло на {sentTo}.{' '}
          {isChange
            ? 'Прежняя почта тоже получила письмо: подтвердите смену и там.'
            : 'Затем входите с этим email и паролем.'}
        </Text>
        <Button variant="default" onClick={() => setSentTo(undefined)}>
          Указать другой email
        </Button>
      </Stack>
    )
  return (
    <SubmitForm form={form} action={action}>
      {/* As a user name, a browser would fill in the one that he wants to change. */}
      <TextInput
        label="Email"
        type="email"
        autoComplete={isChange ? 'email' : 'username'}
        {...form.field('email')}
      />
      {!isChange && <PasswordInput label="Пароль" autoComplete="new-password" {...form.field('password')} />}
    </SubmitForm>
  )
}

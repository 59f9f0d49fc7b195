/*
 * Gives the player an email and a password to sign in with: what is typed goes to `addEmail`, and
 * its result picks the closing message.
 */
import { PasswordInput, TextInput } from '@mantine/core'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { addEmail } from './email-accounts.ts'

export default function AddEmailForm({ action }: { action: string }) {
  const form = useSubmitForm({
    stored: { email: '', password: '' },
    isFleeting: true,
    submit: (_, credentials) => addEmail(credentials, 'Этот email уже занят'),
    // A truthy result means that a letter has to be opened first, so the text names the address
    // typed; otherwise the email already works.
    done: (waitsForLetter, { email }) =>
      waitsForLetter
        ? ['Почти готово', `Откройте ссылку из письма, которое ушло на ${email}`]
        : ['Игрок сохранён', 'Входите с этим email на любом устройстве'],
    failed: 'Не удалось сохранить email',
  })
  return (
    <SubmitForm form={form} action={action}>
      <TextInput label="Email" type="email" autoComplete="username" {...form.field('email')} />
      <PasswordInput label="Пароль" autoComplete="new-password" {...form.field('password')} />
    </SubmitForm>
  )
}

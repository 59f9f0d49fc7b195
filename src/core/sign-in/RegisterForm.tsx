/*
 * Opens an account from a nickname, an email and a password, kept in the form shared by
 * `AuthPage`. `signUp` gets them with the page to return to, and its result tells whether a letter
 * has to be answered first.
 */
import { PasswordInput, TextInput } from '@mantine/core'
import { toast } from '@/ui/toast.ts'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { signUp } from './email-accounts.ts'
import { PrivacyConsentCheckbox } from './PrivacyConsentCheckbox.tsx'

interface RegisterFormProps {
  shared: AccountForm
  /** The page that the letter leads back to. */
  next: string | null
  /** A letter has to be answered before the account can sign in. */
  onConfirm: () => void
}

export function RegisterForm({ shared, next, onConfirm }: RegisterFormProps) {
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    submit: (_, account) => signUp(account, next),
    failed: 'Произошла ошибка при регистрации',
    onDone(mustConfirm, { email }) {
      // An account that needs no letter takes no further step here; `AuthPage` leads on when the
      // user appears.
      if (!mustConfirm) return
      toast.info('Подтвердите email', `Письмо отправлено на ${email}`)
      // `AuthPage` answers this by opening the login tab, which unmounts this form. A message
      // rendered in here would vanish with it, hence the toast.
      onConfirm()
    },
  })
  // Read from the live values, so ticking the box unblocks the button on the next render.
  const { hasConsented } = form.values
  return (
    <SubmitForm form={form} action="Создать аккаунт" busyAction="Регистрация..." isBlocked={!hasConsented}>
      <TextInput
        label="Никнейм"
        placeholder="Ваш никнейм"
        autoComplete="nickname"
        {...form.field('nickname')}
      />
      <TextInput
        label="Email"
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.field('email')}
      />
      <PasswordInput
        label="Пароль"
        placeholder="Минимум 6 символов"
        autoComplete="new-password"
        {...form.field('password')}
      />
      <PrivacyConsentCheckbox
        checked={hasConsented}
        onCheckedChange={(hasConsented) => form.set({ hasConsented })}
      />
    </SubmitForm>
  )
}

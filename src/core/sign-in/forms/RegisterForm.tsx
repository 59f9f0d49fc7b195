/*
 * Registers an account by nickname, email and password once the consent is given. signUp does the
 * work and tells whether the address must be confirmed; only then does this form show a message
 * and call `onConfirm`. The values, the consent among them, live in the `shared` form of the
 * parent.
 */
import { PasswordInput, TextInput } from '@mantine/core'
import { toast } from '@/ui/feedback/toast.ts'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { signUp } from '../email-accounts.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { ACCOUNT_TEXTS } from './account-texts.ts'
import { PrivacyConsentCheckbox } from './PrivacyConsentCheckbox.tsx'

interface RegisterFormProps {
  shared: AccountForm
  /** The page that the letter leads back to. */
  next: string | null
  /** A letter has to be answered before the account can sign in. */
  onConfirm: () => void
  texts?: typeof ACCOUNT_TEXTS
}

export function RegisterForm({ shared, next, onConfirm, texts = ACCOUNT_TEXTS }: RegisterFormProps) {
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    // `texts.isTaken` is what people read when the address is in use, whether the backend says so
    // by an error or by a user without identities.
    submit: (_, account) => signUp(account, next, texts.isTaken),
    failed: texts.failed.register,
    onDone(mustConfirm, { email }) {
      // False means that signUp has already brought a session, so there is no letter to announce.
      if (!mustConfirm) return
      toast.info(...texts.mustConfirm(email))
      onConfirm()
    },
  })
  // The consent only blocks the button here; it isn't among the fields that signUp reads.
  const { hasConsented } = form.values
  return (
    <SubmitForm form={form} action="Создать аккаунт" busyAction="Регистрация..." isBlocked={!hasConsented}>
      <TextInput
        label={texts.name}
        placeholder={texts.namePlaceholder}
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

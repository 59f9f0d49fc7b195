import { PasswordInput, TextInput } from '@mantine/core'
import { toast } from '@/ui/toast.ts'
import { useSite } from '../site.ts'
import type { AccountForm } from './account-form.ts'
import { homeAfterSignIn } from './after-sign-in.ts'
import { signUp } from './email-accounts.ts'
import { PrivacyConsentCheckbox } from './PrivacyConsentCheckbox.tsx'
import { SubmitForm } from './SubmitForm.tsx'

/** `onConfirm` is called when a letter has to be answered before the account can sign in. */
export function RegisterForm({ form, onConfirm }: { form: AccountForm; onConfirm: () => void }) {
  const site = useSite()
  const { email, hasConsented } = form.values

  const register = async () => {
    const mustConfirm = await signUp(form.values, homeAfterSignIn(site))
    if (!mustConfirm) return
    toast.info('Подтвердите email', `Письмо отправлено на ${email}`)
    onConfirm()
  }
  return (
    <SubmitForm
      action={register}
      failed="Произошла ошибка при регистрации"
      label="Создать аккаунт"
      busyLabel="Регистрация..."
      isReady={hasConsented}
    >
      <TextInput
        label="Никнейм"
        placeholder="Ваш никнейм"
        autoComplete="nickname"
        {...form.getInputProps('nickname')}
      />
      <TextInput
        label="Email"
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.getInputProps('email')}
      />
      <PasswordInput
        label="Пароль"
        placeholder="Минимум 6 символов"
        autoComplete="new-password"
        {...form.getInputProps('password')}
      />
      <PrivacyConsentCheckbox
        checked={hasConsented}
        onCheckedChange={(checked) => form.setFieldValue('hasConsented', checked)}
      />
    </SubmitForm>
  )
}

/*
 * Signs in with email and password through signIn and offers a way to the forgotten password. It
 * has no step of its own after success, and it leaves the change to the other form to the parent
 * by `onForgotten`.
 */
import { PasswordInput, TextInput, UnstyledButton } from '@mantine/core'
import { SubmitForm } from '../../forms/SubmitForm.tsx'
import { useSubmitForm } from '../../forms/use-submit-form.ts'
import { signIn } from '../email-accounts.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { ACCOUNT_TEXTS } from './account-texts.ts'
import classes from './LoginForm.module.css'

interface LoginFormProps {
  shared: AccountForm
  onForgotten: () => void
  texts?: typeof ACCOUNT_TEXTS
}

export function LoginForm({ shared, onForgotten, texts = ACCOUNT_TEXTS }: LoginFormProps) {
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    // A refusal comes as an error with readable text. The one for too many attempts quotes the
    // button «Забыли пароль?» below, so the two wordings have to stay alike.
    submit: (_, account) => signIn(account),
    failed: texts.failed.login,
  })
  return (
    <SubmitForm form={form} action="Войти" busyAction="Вход...">
      <TextInput
        label="Email"
        type="email"
        placeholder="player@example.com"
        autoComplete="username"
        {...form.field('email')}
      />
      <div className={classes.password}>
        <PasswordInput
          label="Пароль"
          placeholder="••••••••"
          autoComplete="current-password"
          {...form.field('password')}
        />
        <UnstyledButton className={classes.forgotten} onClick={onForgotten}>
          Забыли пароль?
        </UnstyledButton>
      </div>
    </SubmitForm>
  )
}

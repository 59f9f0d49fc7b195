/*
 * Signs in by email and password, with the fields kept in the form shared by `AuthPage`. That is
 * why an email typed here is still there once `onForgotten` has opened the reset form. The button
 * for it doesn't submit, as Mantine gives `UnstyledButton` the type `button`.
 */
import { PasswordInput, TextInput, UnstyledButton } from '@mantine/core'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { type AccountForm, EMPTY_ACCOUNT } from './account-form.ts'
import { signIn } from './email-accounts.ts'
import classes from './LoginForm.module.css'

export function LoginForm({ shared, onForgotten }: { shared: AccountForm; onForgotten: () => void }) {
  const form = useSubmitForm({
    form: shared,
    stored: EMPTY_ACCOUNT,
    isFleeting: true,
    // There is no `onDone`: `AuthPage` moves on by itself as soon as `useAuth` reports a user.
    submit: (_, account) => signIn(account),
    failed: 'Произошла ошибка при входе',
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

import { PasswordInput, TextInput, UnstyledButton } from '@mantine/core'
import type { AccountForm } from './account-form.ts'
import { signIn } from './email-accounts.ts'
import classes from './LoginForm.module.css'
import { SubmitForm } from './SubmitForm.tsx'

export const LoginForm = ({ form, onForgotten }: { form: AccountForm; onForgotten: () => void }) => (
  <SubmitForm
    action={() => signIn(form.values)}
    failed="Произошла ошибка при входе"
    label="Войти"
    busyLabel="Вход..."
  >
    <TextInput
      label="Email"
      type="email"
      placeholder="player@example.com"
      autoComplete="username"
      {...form.getInputProps('email')}
    />
    <div className={classes.password}>
      <PasswordInput
        label="Пароль"
        placeholder="••••••••"
        autoComplete="current-password"
        {...form.getInputProps('password')}
      />
      <UnstyledButton className={classes.forgotten} onClick={onForgotten}>
        Забыли пароль?
      </UnstyledButton>
    </div>
  </SubmitForm>
)

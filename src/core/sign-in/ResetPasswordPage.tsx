/*
 * Lets the reader of a password letter set a new password and then leads him to the sign-in page.
 * The form may appear while the session is still loading; its submit waits for the promise from
 * `useArrival` before it calls `changePassword`. Success raises `isDone`, which swaps the form for
 * a confirmation and starts the timer for leaving.
 */
import { Button, PasswordInput } from '@mantine/core'
import { useDisclosure } from '@mantine/hooks'
import { useEffect, useState } from 'react'
import { Link, useLocation, useNavigate } from 'react-router'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { isPasswordRecovery } from '../session/letter-link.ts'
import { useAuth } from '../session/session.tsx'
import { changePassword } from './email-accounts.ts'
import { checkNewPassword } from './forms/checks.ts'
import { readNextPage, signInAddress } from './next-page.ts'
import { SignInFrame } from './SignInFrame.tsx'

const READING_TIME_MS = 1500

/** The link signs its reader in, which may take longer than typing a password, or a browser's doing so. */
function useArrival(hasArrived: boolean) {
  // State with a lazy initializer keeps one promise for the life of the component. Were it made
  // anew on each render, a submit could wait for a promise that nobody resolves.
  const [arrival] = useState(() => {
    let tell = () => {}
    const told = new Promise<void>((resolve) => {
      tell = resolve
    })
    return { told, tell }
  })
  useEffect(() => {
    // Later calls change nothing, since a promise settles once.
    if (hasArrived) arrival.tell()
  }, [hasArrived, arrival])
  return arrival.told
}

/** Where the link of a password letter leads. */
export default function ResetPasswordPage() {
  const navigate = useNavigate()
  const signIn = signInAddress(readNextPage(useLocation().search))
  const { user, loading } = useAuth()
  // Loading that ends without a user counts as arrival, too; otherwise a submit begun meanwhile
  // would wait forever.
  const arrival = useArrival(Boolean(user) || !loading)
  const [isVisible, { toggle }] = useDisclosure()
  const [isDone, setIsDone] = useState(false)
  // The link is used up by then, and its session is there: he may have looked for a password elsewhere.
  const isRecovery = useLeft<boolean>('recovery') ?? isPasswordRecovery
  useLeaving('recovery', () => (isRecovery && !isDone) || undefined)

  useEffect(() => {
    if (!isDone) return
    // The cleanup cancels this when the button below has already led away. `replace` keeps the
    // finished form out of the history.
    const leaving = setTimeout(() => navigate(signIn, { replace: true }), READING_TIME_MS)
    return () => clearTimeout(leaving)
  }, [isDone, signIn, navigate])

  const form = useSubmitForm({
    stored: { password: '', repeated: '' },
    isFleeting: true,
    validate: {
      password: checkNewPassword,
      // Checked against the other field: `secret1` and `secret2` give the message, two equal
      // values give null.
      repeated: (repeated, { password }) => (repeated === password ? null : 'Пароли не совпадают'),
    },
    async submit(_, { password }) {
      await arrival
      return changePassword(password)
    },
    failed: 'Произошла ошибка',
    onDone() {
      toast.success('Пароль успешно изменён! Перенаправляем...')
      setIsDone(true)
    },
  })

  if (isDone)
    return (
      <SignInFrame title="Пароль изменён!" text="Теперь вы можете войти с новым паролем.">
        <Button
          size="lg"
          onClick={() => {
            // A browser may refuse to close a tab that no script opened; the next line then still
            // leads to the sign-in page.
            window.close()
            navigate(signIn, { replace: true })
          }}
        >
          Закрыть
        </Button>
      </SignInFrame>
    )
  // No user while loading still shows the form, so that a slow session isn't taken for a dead
  // link. No user after loading shows this notice.
  if (!isRecovery || !(user || loading))
    return (
      <SignInFrame
        title="Ссылка недействительна"
        text="Запросите сброс пароля повторно через форму входа в клуб."
      >
        <Button size="lg" component={Link} to={signIn}>
          Перейти ко входу
        </Button>
      </SignInFrame>
    )
  return (
    <SignInFrame title="Новый пароль" text="Введите новый пароль для вашего аккаунта">
      <SubmitForm form={form} action="Сохранить пароль" busyAction="Сохранение...">
        {/* Tells a password manager whose password this is. */}
        <input type="text" autoComplete="username" value={user?.email ?? ''} readOnly hidden />
        <PasswordInput
          label="Новый пароль"
          placeholder="Минимум 6 символов"
          autoComplete="new-password"
          visible={isVisible}
          onVisibilityChange={toggle}
          {...form.field('password')}
        />
        <PasswordInput
          label="Подтвердите пароль"
          placeholder="Повторите пароль"
          autoComplete="new-password"
          visible={isVisible}
          onVisibilityChange={toggle}
          {...form.field('repeated')}
        />
      </SubmitForm>
    </SignInFrame>
  )
}

import { Button, PasswordInput } from '@mantine/core'
import { useDisclosure } from '@mantine/hooks'
import { useEffect, useState } from 'react'
import { Link, useNavigate } from 'react-router'
import { toast } from '@/ui/toast.ts'
import { SubmitForm } from '../forms/SubmitForm.tsx'
import { useSubmitForm } from '../forms/use-submit-form.ts'
import { isPasswordRecovery, useAuth } from '../session/session.tsx'
import { useSite } from '../site/site.ts'
import { firstScreen } from './after-sign-in.ts'
import { changePassword } from './email-accounts.ts'
import { findClubScreens } from './own-clubs.ts'
import { SignInFrame } from './SignInFrame.tsx'

const READING_TIME_MS = 1500

/** Where the link of a password letter leads; it has signed its reader in already. */
export default function ResetPasswordPage() {
  const site = useSite()
  const navigate = useNavigate()
  const { user, loading } = useAuth()
  const [isVisible, { toggle }] = useDisclosure()
  const [next, setNext] = useState<string | null>(null)

  useEffect(() => {
    if (!next) return
    const leaving = setTimeout(() => navigate(next, { replace: true }), READING_TIME_MS)
    return () => clearTimeout(leaving)
  }, [next, navigate])

  const form = useSubmitForm({
    stored: { password: '', repeated: '' },
    isFleeting: true,
    submit: (_, { password, repeated }) => changePassword(password, repeated),
    failed: 'Произошла ошибка',
    async onDone() {
      toast.success('Пароль успешно изменён! Перенаправляем...')
      const clubScreens = user ? await findClubScreens(user.id).catch(() => []) : []
      setNext(firstScreen(site, ...clubScreens))
    },
  })

  if (next)
    return (
      <SignInFrame title="Пароль изменён!" text="Теперь вы можете войти с новым паролем.">
        <Button
          size="lg"
          onClick={() => {
            window.close()
            navigate(next, { replace: true })
          }}
        >
          Закрыть
        </Button>
      </SignInFrame>
    )
  if (!isPasswordRecovery || !(user || loading))
    return (
      <SignInFrame
        title="Ссылка недействительна"
        text="Запросите сброс пароля повторно через форму входа в клуб."
      >
        <Button size="lg" component={Link} to="/auth">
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

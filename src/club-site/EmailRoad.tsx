/*
 * Lets a visitor sign in, register or ask for a password link by email without leaving the page.
 * One mode drives both the shared account form and what is shown: two tabs for login and
 * registration, or the forgotten-password form in their place. Closing only hides the wrapper, so
 * the mode and the form's state outlive it.
 */
import { Button, Tabs } from '@mantine/core'
import { Suspense, useState } from 'react'
import { useLocation } from 'react-router'
import { useAccountForm } from '@/core/sign-in/forms/account-form.ts'
import type { ACCOUNT_TEXTS } from '@/core/sign-in/forms/account-texts.ts'
import { ForgotForm } from '@/core/sign-in/forms/ForgotForm.tsx'
import { LoginForm } from '@/core/sign-in/forms/LoginForm.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'

// Most who come to a club's door know it already.
const RegisterForm = lazyPart(async () => ({
  default: (await import('@/core/sign-in/forms/RegisterForm.tsx')).RegisterForm,
}))

const UNEXPECTED = 'Произошла ошибка, попробуйте позже'

/**
 * Typed after the default texts, so a text that is added there and lacks a counterpart here fails
 * type checking.
 */
const TEXTS: typeof ACCOUNT_TEXTS = {
  name: 'Имя игрока',
  namePlaceholder: 'Ваше имя',
  mustConfirm: () => ['Проверьте email для подтверждения регистрации'],
  isTaken: 'Этот email уже зарегистрирован. Попробуйте войти.',
  forgotten: 'Введите email, и мы отправим ссылку для сброса пароля.',
  isSent: 'Письмо отправлено!',
  followLink: (email) => `Проверьте ${email} и перейдите по ссылке для сброса пароля.`,
  failed: { login: UNEXPECTED, register: UNEXPECTED, forgot: UNEXPECTED },
}

/**
 * Only the first two have tabs; forgot is reached from the login form and left by the button under
 * its own form.
 */
type Mode = 'login' | 'register' | 'forgot'

/** Whoever signs in or registers here stays on the page that he came for. */
export default function EmailRoad({ isOpen }: { isOpen: boolean }) {
  const { pathname, search } = useLocation()
  const [mode, setMode] = useState<Mode>('login')
  const form = useAccountForm(mode)
  // The path with its query, for example /club/7 and ?tab=home give /club/7?tab=home; the hash is
  // left out. Registration and password reset take it as the place to come back to, while login
  // needs none.
  const here = pathname + search
  return (
    <div hidden={!isOpen}>
      {mode === 'forgot' ? (
        <>
          <ForgotForm shared={form} next={here} texts={TEXTS} />
          <Button variant="subtle" color="gray" fullWidth mt="md" onClick={() => setMode('login')}>
            ← Вернуться ко входу
          </Button>
        </>
      ) : (
        <Tabs value={mode} onChange={(next) => setMode(next as Mode)} keepMounted={false}>
          <Tabs.List grow mb="lg">
            <Tabs.Tab value="login">Вход</Tabs.Tab>
            <Tabs.Tab value="register">Регистрация</Tabs.Tab>
          </Tabs.List>
          <Tabs.Panel value="login">
            <LoginForm shared={form} texts={TEXTS} onForgotten={() => setMode('forgot')} />
          </Tabs.Panel>
          <Tabs.Panel value="register">
            <Suspense fallback={<WaitingState />}>
              <RegisterForm shared={form} texts={TEXTS} next={here} onConfirm={() => setMode('login')} />
            </Suspense>
          </Tabs.Panel>
        </Tabs>
      )}
    </div>
  )
}

import { Button, Collapse, Divider, Tabs } from '@mantine/core'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import type { ClubRecord } from '@/club/club.ts'
import { useAccountForm } from '@/core/sign-in/account-form.ts'
import type { ACCOUNT_TEXTS } from '@/core/sign-in/account-texts.ts'
import { ForgotForm } from '@/core/sign-in/ForgotForm.tsx'
import { LoginForm } from '@/core/sign-in/LoginForm.tsx'
import { RegisterForm } from '@/core/sign-in/RegisterForm.tsx'
import { TelegramRoad } from '@/core/sign-in/TelegramRoad.tsx'
import { useSocialAuth } from '@/core/sign-in/use-social-auth.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import classes from './ClubAuthScreen.module.css'

const UNEXPECTED = 'Произошла ошибка, попробуйте позже'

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

type Mode = 'login' | 'register' | 'forgot'

/** The door of a club's site, in its own look. Whoever comes in stays on the page that he came for. */
export function ClubAuthScreen({ club }: { club: ClubRecord }) {
  const { pathname, search } = useLocation()
  const { loading, authenticateWithTelegram } = useSocialAuth(club.id)
  const form = useAccountForm()
  const [hasEmail, setHasEmail] = useState(false)
  const [mode, setMode] = useState<Mode>('login')
  const here = pathname + search
  return (
    <main className={classes.page}>
      <header className={classes.club}>
        <ClubLogo club={club} size={72} radius="lg" />
        <SectionHeading level={1} title={club.name} caption="Tavrello · Вход в клуб" />
      </header>
      <TelegramRoad clubId={club.id} onAuth={authenticateWithTelegram} loading={loading} />
      <Divider
        label={
          <Button
            variant="subtle"
            color="gray"
            aria-expanded={hasEmail}
            onClick={() => setHasEmail(!hasEmail)}
          >
            {hasEmail ? 'Скрыть' : 'Войти через Email'}
          </Button>
        }
      />
      <Collapse expanded={hasEmail}>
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
              <RegisterForm shared={form} texts={TEXTS} next={here} onConfirm={() => setMode('login')} />
            </Tabs.Panel>
          </Tabs>
        )}
      </Collapse>
      <p className={classes.maker}>Powered by Tavrello</p>
    </main>
  )
}

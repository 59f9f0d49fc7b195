import { Button, Divider, Tabs } from '@mantine/core'
import { Smartphone } from 'lucide-react'
import { useState } from 'react'
import { Link, Navigate } from 'react-router'
import { WaitingState } from '@/ui/States.tsx'
import { useAuth } from '../session/session.tsx'
import { useSite } from '../site/site.ts'
import classes from './AuthPage.module.css'
import { useAccountForm } from './account-form.ts'
import { clubPage, firstScreen, homeAfterSignIn } from './after-sign-in.ts'
import { ForgotForm } from './ForgotForm.tsx'
import { LoginForm } from './LoginForm.tsx'
import { PhoneAuthForm } from './PhoneAuthForm.tsx'
import { RegisterForm } from './RegisterForm.tsx'
import { SignInFrame } from './SignInFrame.tsx'
import { TelegramRoad } from './TelegramRoad.tsx'
import { useSocialAuth } from './use-social-auth.ts'

const HEADINGS = {
  login: { title: 'Вход в аккаунт', text: 'Войдите, чтобы продолжить' },
  register: { title: 'Создать аккаунт', text: 'Зарегистрируйтесь для участия в играх' },
  forgot: { title: 'Восстановление пароля', text: 'Введите email для сброса пароля' },
  phone: { title: 'Вход по номеру телефона', text: 'Получите код в SMS для входа' },
}
type Mode = keyof typeof HEADINGS

export default function AuthPage() {
  const site = useSite()
  const { user, loading } = useAuth()
  const { clubContext, loading: isInTelegram, authenticateWithTelegram } = useSocialAuth()
  const [mode, setMode] = useState<Mode>('login')
  const form = useAccountForm()

  if (loading) return <WaitingState full />
  // The answer that opens a session by Telegram also names the club to go on to.
  if (user && !isInTelegram)
    return <Navigate to={firstScreen(site, clubPage(clubContext?.club_id), homeAfterSignIn(site))} replace />

  const telegram = <TelegramRoad onAuth={authenticateWithTelegram} loading={isInTelegram} />
  return (
    <SignInFrame {...HEADINGS[mode]}>
      {mode === 'phone' || mode === 'forgot' ? (
        <>
          {mode === 'phone' ? <PhoneAuthForm /> : <ForgotForm shared={form} />}
          <Button variant="subtle" color="gray" onClick={() => setMode('login')}>
            {mode === 'phone' ? 'Вернуться ко входу через email' : 'Вернуться ко входу'}
          </Button>
          {telegram}
        </>
      ) : (
        <>
          <div className={classes.roads}>
            {telegram}
            <Button variant="default" leftSection={<Smartphone size={18} />} onClick={() => setMode('phone')}>
              Войти по номеру телефона
            </Button>
          </div>
          <Divider label="или через email" />
          <Tabs value={mode} onChange={(next) => setMode(next as Mode)} keepMounted={false}>
            <Tabs.List grow mb="lg">
              <Tabs.Tab className={classes.tab} value="login">
                Вход
              </Tabs.Tab>
              <Tabs.Tab className={classes.tab} value="register">
                Регистрация
              </Tabs.Tab>
            </Tabs.List>
            <Tabs.Panel value="login">
              <LoginForm shared={form} onForgotten={() => setMode('forgot')} />
            </Tabs.Panel>
            <Tabs.Panel value="register">
              <RegisterForm shared={form} onConfirm={() => setMode('login')} />
            </Tabs.Panel>
          </Tabs>
        </>
      )}
      <Link to="/" className={classes.home}>
        Вернуться на главную
      </Link>
    </SignInFrame>
  )
}

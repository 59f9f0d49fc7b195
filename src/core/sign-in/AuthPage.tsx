import { Button, Divider, Tabs } from '@mantine/core'
import { Smartphone } from 'lucide-react'
import { useEffect } from 'react'
import { Link, useLocation, useNavigate } from 'react-router'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { useAuth } from '../session/session.tsx'
import { useSite } from '../site/site.ts'
import { useAddress } from '../site/use-address.ts'
import classes from './AuthPage.module.css'
import { CLUB_PANEL, clubPage, homeAfterSignIn } from './after-sign-in.ts'
import { useAccountForm } from './forms/account-form.ts'
import { ForgotForm } from './forms/ForgotForm.tsx'
import { LoginForm } from './forms/LoginForm.tsx'
import { PhoneAuthForm } from './forms/PhoneAuthForm.tsx'
import { RegisterForm } from './forms/RegisterForm.tsx'
import { pathOf, readNextPage } from './next-page.ts'
import { keepWaitingNumber } from './phone-sign-in.ts'
import { SignInFrame } from './SignInFrame.tsx'
import { TelegramRoad } from './vouched/TelegramRoad.tsx'
import { useSocialAuth } from './vouched/use-social-auth.ts'

const HEADINGS = {
  login: { title: 'Вход в аккаунт', text: 'Войдите, чтобы продолжить' },
  register: { title: 'Создать аккаунт', text: 'Зарегистрируйтесь для участия в играх' },
  forgot: { title: 'Восстановление пароля', text: 'Введите email для сброса пароля' },
  phone: { title: 'Вход по номеру телефона', text: 'Получите код в SMS для входа' },
}
type Mode = keyof typeof HEADINGS

/** Whoever founds a club comes to lead games. */
const FOR_CLUBS = { ...HEADINGS.register, text: 'Зарегистрируйтесь для управления клубом' }

/** The open way in stands in the address. How many were open before it is known to the history's entry. */
function useMode() {
  const navigate = useNavigate()
  const { search, change } = useAddress()
  const way = search.get('way') ?? ''
  const steps: number = useLocation().state?.steps ?? 0
  const setMode = (mode: Mode) => change((next) => next.set('way', mode), { state: { steps: steps + 1 } })
  return {
    mode: Object.hasOwn(HEADINGS, way) ? (way as Mode) : 'login',
    setMode,
    goBack: () => (steps ? navigate(-1) : setMode('login')),
    steps,
  }
}

/** Its button would lie below a phone's navigation. */
const showWhole = (form: HTMLElement | null) =>
  form?.querySelector('[type="submit"]')?.scrollIntoView({ block: 'nearest' })

/** Where every way in ends: it leads back to the page that sent the visitor here. */
export default function AuthPage() {
  const { user, loading } = useAuth()
  const { clubContext, loading: isInTelegram, authenticateWithTelegram } = useSocialAuth()
  const { mode, setMode, goBack, steps } = useMode()
  const next = readNextPage(useLocation().search)
  const form = useAccountForm(mode)

  if (loading) return <WaitingState full />
  // The answer that opens a session by Telegram also names the club to go on to.
  if (user && !isInTelegram)
    return <WayOn accountId={user.id} steps={steps} wanted={next ?? clubPage(clubContext?.club_id)} />

  const heading = mode === 'register' && next && pathOf(next) === CLUB_PANEL ? FOR_CLUBS : HEADINGS[mode]
  const isAside = mode === 'phone' || mode === 'forgot'
  return (
    <SignInFrame {...heading}>
      <div className={classes.roads}>
        <TelegramRoad onAuth={authenticateWithTelegram} loading={isInTelegram} />
        {!isAside && (
          <Button variant="default" leftSection={<Smartphone size={18} />} onClick={() => setMode('phone')}>
            Войти по номеру телефона
          </Button>
        )}
      </div>
      {mode !== 'phone' && <Divider label="или через email" />}
      {mode === 'phone' && <PhoneAuthForm onEmail={() => setMode('login')} />}
      {mode === 'forgot' && <ForgotForm shared={form} next={next} />}
      {isAside ? (
        <Button variant="subtle" color="gray" onClick={goBack}>
          {mode === 'phone' ? 'Вернуться ко входу через email' : 'Вернуться ко входу'}
        </Button>
      ) : (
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
          <Tabs.Panel value="register" ref={steps ? showWhole : undefined}>
            <RegisterForm shared={form} next={next} onConfirm={() => setMode('login')} />
          </Tabs.Panel>
        </Tabs>
      )}
      <Link to="/" className={classes.home}>
        Вернуться на главную
      </Link>
    </SignInFrame>
  )
}

interface WayOnProps {
  accountId: string
  steps: number
  wanted: string | null | undefined
}

/**
 * Whether the page stands in the history right before this one or after it. Were it there twice, Back would seem to do
 * nothing.
 */
function isBeside(page: string) {
  const at = window.navigation?.currentEntry?.index ?? 0
  const entries = window.navigation?.entries() ?? []
  return at > 0 && [at - 1, at + 1].some((index) => entries[index]?.url === location.origin + page)
}

/** Takes the place of the sign-in page in the history, so that Back leads to the page before it. */
function WayOn({ accountId, steps, wanted }: WayOnProps) {
  const site = useSite()
  const navigate = useNavigate()
  useEffect(() => {
    // He is asked again next time.
    keepWaitingNumber().catch(() => {})
  }, [])
  useEffect(() => {
    if (steps) {
      navigate(-steps)
      return
    }
    let isOpen = true
    homeAfterSignIn(site, accountId, wanted).then((page) => {
      if (!isOpen) return
      if (isBeside(page)) navigate(-1)
      else navigate(page, { replace: true })
    })
    return () => {
      isOpen = false
    }
  }, [site, accountId, steps, wanted, navigate])
  return <WaitingState full />
}

/*
 * Shows how far the sign-in by Telegram has come, as one of three screens: waiting, failure, or a
 * welcome that asks for consent. The state and the steps belong to useTelegramSignIn; the gate
 * chooses the screen and passes presses on to `retry` and `agree`. The tick for consent is held by
 * the welcome screen itself, so it is lost when a failure replaces that screen.
 */
import { Avatar, Button, Text } from '@mantine/core'
import { TriangleAlert, User } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { PrivacyConsentCheckbox } from '@/core/sign-in/forms/PrivacyConsentCheckbox.tsx'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import type { LaunchPayload } from './identity.ts'
import classes from './TelegramAuthGate.module.css'
import { type TelegramSignInOptions, useTelegramSignIn } from './use-telegram-sign-in.ts'
import { closeMiniApp } from './web-app.ts'

/** Stands before the mini app until it is known who has opened it. */
export function TelegramAuthGate(options: TelegramSignInOptions) {
  const { identity, error, isStarting, isBusy, retry, agree } = useTelegramSignIn(options)
  const signIn = useSignInAddress()
  // Tested first, because the identity may still be missing while the sign-in starts, and the next
  // test would take that for a failure.
  if (isStarting) return <WaitingState title="Авторизация" text="Подключение к Telegram..." full />
  // A missing identity counts as a failure even without an error text. Past this point the
  // identity is certain to be there, which the welcome screen relies on; the button that closes
  // the app also appears only if there is one.
  if (error || !identity)
    return (
      <EmptyState icon={TriangleAlert} title="Ошибка" text={error} full>
        <Button onClick={retry}>Попробовать снова</Button>
        <Button variant="default" component={Link} to={signIn}>
          Войти другим способом
        </Button>
        {identity && (
          <Button variant="default" onClick={closeMiniApp}>
            Закрыть
          </Button>
        )}
      </EmptyState>
    )
  return <Welcome identity={identity} isBusy={isBusy} onAgree={() => agree(identity)} />
}

interface WelcomeProps {
  identity: LaunchPayload
  isBusy: boolean
  onAgree: () => void
}

function Welcome({ identity, isBusy, onAgree }: WelcomeProps) {
  // Apart from the id, any of these may be missing. The name is joined from the parts that exist,
  // so a first name alone gets no trailing space, and without a photo the avatar shows the icon
  // inside it.
  const { firstName, lastName, username, photoUrl } = identity
  // Starts unticked, which keeps the button locked. While `isBusy` holds, both the box and the
  // button are locked, so a second press cannot start another sign-in.
  const [hasAgreed, setHasAgreed] = useState(false)
  return (
    <main className={classes.page}>
      <header>
        <BrandMark size={56} />
        <h1>{platformName()}</h1>
        <Text c="dimmed">Добро пожаловать</Text>
      </header>
      <section className={classes.person}>
        <Avatar src={photoUrl} alt="Avatar" size={56}>
          <User size={26} aria-hidden />
        </Avatar>
        <div>
          <b>{[firstName, lastName].filter(Boolean).join(' ')}</b>
          {username && <Text c="dimmed">@{username}</Text>}
        </div>
      </section>
      <PrivacyConsentCheckbox checked={hasAgreed} onCheckedChange={setHasAgreed} disabled={isBusy} />
      <Button size="lg" disabled={!hasAgreed || isBusy} onClick={onAgree}>
        {isBusy ? 'Создание профиля...' : 'Войти'}
      </Button>
    </main>
  )
}

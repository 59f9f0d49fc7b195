import { Button, Loader } from '@mantine/core'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { BACKEND_URL } from '../../site/settings.ts'
import { useBot } from '../../site/use-bot.ts'
import classes from './TelegramLoginWidget.module.css'
import type { TelegramUser } from './use-social-auth.ts'

export interface TelegramLoginWidgetProps {
  onAuth: (user: TelegramUser) => void
  loading?: boolean
  /** On a club's own site its own bot lets people in. */
  clubId?: string
  /** Telegram can't be reached from here: the page then offers its other ways. Stays the same function. */
  onMissing?: () => void
}

/** Telegram's own login button. */
export function TelegramLoginWidget({ onAuth, loading, clubId, onMissing }: TelegramLoginWidgetProps) {
  const { data: bot, isPending } = useBot(clubId)
  if (loading) return <Waiting>Авторизация через Telegram...</Waiting>
  if (isPending) return <Waiting>Загрузка виджета...</Waiting>
  if (bot?.username) return <TelegramButton username={bot.username} onAuth={onAuth} onMissing={onMissing} />
  if (bot?.stand_in) return <StandInButton address={BACKEND_URL + bot.stand_in} onAuth={onAuth} />
  return <Unavailable onMissing={onMissing} />
}

const Waiting = ({ children }: { children: ReactNode }) => (
  <p className={classes.holder} role="status">
    <Loader size="xs" /> {children}
  </p>
)

function Unavailable({ onMissing }: Pick<TelegramLoginWidgetProps, 'onMissing'>) {
  useEffect(() => onMissing?.(), [onMissing])
  return <p className={classes.holder}>Telegram сейчас недоступен. Войдите другим способом.</p>
}

const LONGEST_LOAD_MS = 10_000

interface TelegramButtonProps extends Pick<TelegramLoginWidgetProps, 'onAuth' | 'onMissing'> {
  username: string
}

function TelegramButton({ username, onAuth, onMissing }: TelegramButtonProps) {
  const holder = useRef<HTMLDivElement>(null)
  const [state, setState] = useState<'loading' | 'shown' | 'missing'>('loading')

  useEffect(() => {
    const page = window as { onTelegramAuthCallback?: typeof onAuth }
    page.onTelegramAuthCallback = onAuth
    const script = document.createElement('script')
    script.async = true
    script.src = 'https://telegram.org/js/telegram-widget.js?22'
    const giveUp = () => setState('missing')
    // Where Telegram is closed off, nothing comes, and nobody says so for minutes.
    const limit = setTimeout(giveUp, LONGEST_LOAD_MS)
    script.onerror = giveUp
    script.onload = () => {
      clearTimeout(limit)
      setState('shown')
    }
    Object.assign(script.dataset, {
      telegramLogin: username,
      size: 'large',
      radius: '8',
      onauth: 'onTelegramAuthCallback(user)',
      requestAccess: 'write',
    })
    holder.current?.replaceChildren(script)
    return () => {
      clearTimeout(limit)
      delete page.onTelegramAuthCallback
    }
  }, [username, onAuth])

  if (state === 'missing') return <Unavailable onMissing={onMissing} />
  return (
    <>
      {state === 'loading' && <Waiting>Загрузка виджета...</Waiting>}
      <div ref={holder} className={classes.holder} data-state={state} />
    </>
  )
}

function StandInButton({ address, onAuth }: { address: string; onAuth: (user: TelegramUser) => void }) {
  useEffect(() => {
    const hear = ({ origin, data }: MessageEvent) => {
      if (origin === new URL(address).origin && data?.type === 'telegram-user') onAuth(data.user)
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [address, onAuth])

  return (
    <Button
      variant="default"
      fullWidth
      onClick={() => window.open(address, 'telegram', 'popup,width=420,height=560')}
    >
      Локальный вход для проверки
    </Button>
  )
}

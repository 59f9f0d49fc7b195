import { Button, Loader } from '@mantine/core'
import { useWindowEvent } from '@mantine/hooks'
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
  const [isShut, setIsShut] = useState(false)
  const onShut = () => setIsShut(true)
  if (loading) return <Waiting>Авторизация через Telegram...</Waiting>
  // This has to come before the check for a bot: until the answer is there `bot` is undefined, and
  // `onMissing` would be called too early.
  if (isPending) return <Waiting>Загрузка виджета...</Waiting>
  if (!bot?.username && !bot?.stand_in) return <Unavailable onMissing={onMissing} />
  return (
    <>
      {bot.username ? (
        <TelegramButton username={bot.username} onAuth={onAuth} onShut={onShut} onMissing={onMissing} />
      ) : (
        <StandInButton address={BACKEND_URL + bot.stand_in} onAuth={onAuth} onShut={onShut} />
      )}
      {isShut && (
        <Unavailable onMissing={onMissing}>
          Окно Telegram не открылось? Откройте эту страницу в браузере или войдите другим способом.
        </Unavailable>
      )}
    </>
  )
}

const Waiting = ({ children }: { children: ReactNode }) => (
  <p className={classes.holder} role="status">
    <Loader size="xs" /> {children}
  </p>
)

interface UnavailableProps extends Pick<TelegramLoginWidgetProps, 'onMissing'> {
  children?: ReactNode
}

function Unavailable({
  onMissing,
  children = 'Telegram сейчас недоступен. Войдите другим способом.',
}: UnavailableProps) {
  // Runs on mount and again whenever `onMissing` is another function, so an inline callback would
  // be called after each render of its owner. The hint about a window that didn't open reports
  // through here too.
  useEffect(() => onMissing?.(), [onMissing])
  return (
    <p className={classes.holder} role="status">
      {children}
    </p>
  )
}

const LONGEST_LOAD_MS = 10_000
const OPENING_MS = 1500

interface ButtonProps extends Pick<TelegramLoginWidgetProps, 'onAuth'> {
  /** Some apps open no second window for whoever presses, and say nothing. */
  onShut: () => void
}

interface TelegramButtonProps extends ButtonProps, Pick<TelegramLoginWidgetProps, 'onMissing'> {
  username: string
}

function TelegramButton({ username, onAuth, onShut, onMissing }: TelegramButtonProps) {
  const holder = useRef<HTMLDivElement>(null)
  const [state, setState] = useState<'loading' | 'shown' | 'missing'>('loading')

  // Depends on `onAuth` as well as the name: a new function on each render would throw the button
  // away and load the script again.
  useEffect(() => {
    // Telegram's script finds its callback by the global name written in `onauth` below, so the
    // two names must match. There is one such name per page, so two of these buttons at once would
    // overwrite each other's callback.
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
    // The holder is rendered while loading too, so it exists by now. Replacing its children also
    // clears what an earlier run left there.
    holder.current?.replaceChildren(script)
    return () => {
      clearTimeout(limit)
      delete page.onTelegramAuthCallback
    }
  }, [username, onAuth])

  const isTabbing = useRef(false)
  useWindowEvent('keydown', ({ key }) => {
    isTabbing.current = key === 'Tab'
  })
  useWindowEvent('keyup', () => {
    isTabbing.current = false
  })
  // The button lies in a frame of Telegram's own: a press only takes the focus there, and a window that opens takes it away.
  useWindowEvent('blur', () => {
    // Tabbing into the frame blurs this window just as a press does. The keyup then goes to the
    // frame, so the flag is reset here, or the next real press would pass for a Tab.
    const isPress = !isTabbing.current
    isTabbing.current = false
    if (!isPress) return
    setTimeout(() => {
      // `hasFocus` stays true while focus is in a frame of this page and turns false once another
      // window takes it. Focus still in the holder after 1.5 seconds therefore means that no
      // window opened.
      if (document.hasFocus() && holder.current?.contains(document.activeElement)) onShut()
    }, OPENING_MS)
  })

  if (state === 'missing') return <Unavailable onMissing={onMissing} />
  return (
    <>
      {state === 'loading' && <Waiting>Загрузка виджета...</Waiting>}
      <div ref={holder} className={classes.holder} data-state={state} />
    </>
  )
}

function StandInButton({ address, onAuth, onShut }: ButtonProps & { address: string }) {
  useEffect(() => {
    const hear = ({ origin, data }: MessageEvent) => {
      if (origin === new URL(address).origin && data?.type === 'telegram-user') onAuth(data.user)
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [address, onAuth])

  // `window.open` gives null when the popup is blocked, so `onShut` is called at once, without the
  // wait that Telegram's frame needs.
  return (
    <Button
      variant="default"
      fullWidth
      onClick={() => window.open(address, 'telegram', 'popup,width=420,height=560') ?? onShut()}
    >
      Локальный вход для проверки
    </Button>
  )
}

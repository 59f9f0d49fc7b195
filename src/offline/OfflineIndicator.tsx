import { Button, Progress, Transition } from '@mantine/core'
import { CircleCheck, CircleX, type LucideIcon, RefreshCw, WifiOff } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNetworkStatus } from '@/core/shell/use-network-status.ts'
import { plural } from '@/ui/format.ts'
import classes from './OfflineIndicator.module.css'
import { ACTIONS, forgetRefused, useOfflineActions } from './offline-actions.ts'

/** The words keep their form from five on. */
const describePending = (count: number) =>
  `${count} ${plural(Math.min(count, 5), ACTIONS)} ожидает синхронизации`

/** Whether the work here reaches the others: says offline, sending, waiting, refused, and for a moment restored. */
export function OfflineIndicator() {
  const { isOnline, wasOffline } = useNetworkStatus()
  const { pendingActionsCount: pending, isSyncing, syncProgress, refused } = useOfflineActions()

  return (
    <div className={classes.cards} role="status">
      <Card
        isShown={!isOnline}
        tone="warning"
        icon={WifiOff}
        title="Оффлайн-режим"
        text={`Таймер и управление работают локально${pending ? ` · ${describePending(pending)}` : ''}`}
      />
      <Card
        isShown={isOnline && isSyncing}
        tone="accent"
        icon={RefreshCw}
        isBusy
        title="Синхронизация данных..."
        text={syncProgress && `${syncProgress.current} / ${syncProgress.total} действий`}
      >
        {syncProgress && <Progress value={(100 * syncProgress.current) / syncProgress.total} />}
      </Card>
      <Card
        isShown={isOnline && wasOffline && !isSyncing && !pending && !refused.length}
        tone="live"
        icon={CircleCheck}
        title="Подключение восстановлено"
        text="Все данные синхронизированы"
      />
      <Card
        isShown={isOnline && !isSyncing && !wasOffline && pending > 0}
        tone="warning"
        icon={RefreshCw}
        isBusy
        title={describePending(pending)}
      />
      <Card isShown={refused.length > 0} tone="danger" icon={CircleX} title="Сделанное без связи не принято">
        <ul>
          {refused.map(({ id, title, refusal }) => (
            <li key={id}>
              {title}. {refusal}.
            </li>
          ))}
        </ul>
        <Button variant="default" onClick={forgetRefused}>
          Понятно
        </Button>
      </Card>
    </div>
  )
}

interface CardProps {
  isShown: boolean
  tone: 'warning' | 'accent' | 'live' | 'danger'
  icon: LucideIcon
  isBusy?: boolean
  title: string
  text?: ReactNode
  children?: ReactNode
}

const SLIDE = {
  in: { opacity: 1, transform: 'none' },
  out: { opacity: 0, transform: 'translateY(-20px)' },
  transitionProperty: 'opacity, transform',
}

function Card({ isShown, tone, icon: Icon, isBusy, title, text, children }: CardProps) {
  return (
    <Transition mounted={isShown} transition={SLIDE}>
      {(style) => (
        <div className={classes.card} data-tone={tone} style={style}>
          <Icon size={22} className={isBusy ? classes.busy : undefined} aria-hidden />
          <div className={classes.words}>
            <strong>{title}</strong>
            {text && <div className={classes.text}>{text}</div>}
            {children}
          </div>
        </div>
      )}
    </Transition>
  )
}

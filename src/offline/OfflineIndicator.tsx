/*
 * Turns the network status and the state of the offline queue into at most one message at a time.
 * Offline the bar shows, with the number waiting if there is any; online it gives way to the card
 * for sending or the one for waiting, and comes back briefly once nothing is left. While
 * wasOffline still holds and changes wait unsent, none of the three shows.
 */
import { Progress, Transition } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { type ReactNode, useEffect } from 'react'
import { watchConnection } from '@/core/backend/connection.ts'
import { NoticeBar } from '@/core/shell/notices/NoticeBar.tsx'
import { useNetworkStatus } from '@/core/shell/notices/use-network-status.ts'
import { counted } from '@/ui/text/format.ts'
import classes from './OfflineIndicator.module.css'
import { useOfflineActions } from './offline-actions.ts'
import { ACTIONS, describeWaiting } from './words.ts'

/** Whether the work here reaches the others: says offline, sending, waiting, and for a moment restored. */
export function OfflineIndicator() {
  const { isOnline, wasOffline } = useNetworkStatus()
  // The progress is null until sending first reports it, so the card starts with its title alone.
  // At 3 of 12 the bar stands at 100 * 3 / 12 = 25.
  const { pendingActionsCount: pending, isSyncing, syncProgress } = useOfflineActions()
  // The empty list runs this once per mount, and what watchConnection returns serves React as the
  // cleanup.
  useEffect(watchConnection, [])

  return (
    <>
      <NoticeBar isShown={!isOnline || (wasOffline && !pending && !isSyncing)} isOnline={isOnline}>
        {isOnline
          ? 'Подключение восстановлено · Все данные синхронизированы'
          : `Оффлайн-режим · Таймер и управление работают локально${pending ? ` · ${describeWaiting(pending)}` : ''}`}
      </NoticeBar>
      <Card isShown={isOnline && isSyncing} title="Синхронизация данных...">
        {syncProgress && (
          <>
            <div className={classes.text}>
              {syncProgress.current} / {counted(syncProgress.total, ACTIONS)}
            </div>
            <Progress value={(100 * syncProgress.current) / syncProgress.total} />
          </>
        )}
      </Card>
      <Card
        isShown={isOnline && !isSyncing && !wasOffline && pending > 0}
        isWaiting
        title={describeWaiting(pending)}
      />
    </>
  )
}

interface CardProps {
  /**
   * Turning this false starts the way out; the card leaves the page only when that has ended.
   */
  isShown: boolean
  /**
   * Left out, it is undefined, and React then writes no data-waiting attribute for the styles to
   * match.
   */
  isWaiting?: boolean
  title: string
  children?: ReactNode
}

/**
 * The out state is both start and end: a card comes down 20px into place and leaves upwards.
 */
const SLIDE = {
  in: { opacity: 1, transform: 'none' },
  out: { opacity: 0, transform: 'translateY(-20px)' },
  transitionProperty: 'opacity, transform',
}

/**
 * The status role lets screen readers announce a new title without interrupting.
 */
const Card = ({ isShown, isWaiting, title, children }: CardProps) => (
  <Transition mounted={isShown} transition={SLIDE}>
    {(style) => (
      <div className={classes.card} data-waiting={isWaiting} style={style} role="status">
        <RefreshCw size={22} aria-hidden />
        <div className={classes.words}>
          <strong>{title}</strong>
          {children}
        </div>
      </div>
    )}
  </Transition>
)

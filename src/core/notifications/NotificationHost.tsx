/*
 * Turns notifications from the manager into a short stack of cards. A card goes in two steps:
 * `dismiss` marks it as leaving, and the end of its animation calls `remove`. The toast inside
 * decides when to dismiss, the host owns the list.
 */
import { useEffect, useState } from 'react'
import { type AppNotification, NotificationManager } from './manager.ts'
import classes from './NotificationHost.module.css'
import { NotificationToast } from './NotificationToast.tsx'

interface Card {
  notification: AppNotification
  isLeaving?: boolean
}

const MOST_CARDS = 3

/** Shows what is new as cards, the newest on top; older ones make room. */
export function NotificationHost() {
  const [cards, setCards] = useState<Card[]>([])

  useEffect(() => {
    const manager = NotificationManager.getInstance()
    return manager.subscribe((notification) => {
      // Asked anew for each notification, so changed preferences count from the next one on; cards
      // already shown stay.
      const { enabled, showInApp } = manager.getPreferences()
      // With three cards up, a fourth pushes the oldest out at once, without its leaving
      // animation.
      if (enabled && showInApp) setCards((shown) => [{ notification }, ...shown].slice(0, MOST_CARDS))
    })
  }, [])

  // Only marks the card. Were it filtered out here, it would vanish before the animation could
  // run.
  const dismiss = (id: string) =>
    setCards((shown) =>
      shown.map((card) => (card.notification.id === id ? { ...card, isLeaving: true } : card)),
    )
  const remove = (id: string) => setCards((shown) => shown.filter((card) => card.notification.id !== id))

  return (
    <div className={classes.host}>
      {cards.map(({ notification, isLeaving }) => (
        <div
          key={notification.id}
          className={classes.card}
          data-leaving={isLeaving}
          // The card's own entrance ends here too.
          onAnimationEnd={() => isLeaving && remove(notification.id)}
        >
          <NotificationToast notification={notification} onDismiss={dismiss} />
        </div>
      ))}
    </div>
  )
}

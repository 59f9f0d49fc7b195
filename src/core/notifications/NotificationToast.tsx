/*
 * Draws one notification with an icon by its type and a colour by its priority, and asks to be
 * dismissed after five seconds or on a click. It never removes itself: both ways call `onDismiss`
 * with the id, and the parent takes the card away.
 */
import { CloseButton } from '@mantine/core'
import {
  Bell,
  CircleAlert,
  CircleCheck,
  CirclePlay,
  Clock,
  Coffee,
  Crown,
  Flag,
  Hand,
  Handshake,
  type LucideIcon,
  Play,
  Plus,
  RefreshCw,
  Skull,
  Sparkles,
  Ticket,
  TrendingUp,
  Trophy,
  UserMinus,
  UserPlus,
  Wallet,
} from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import type { NotificationType, Priority } from './kinds.ts'
import type { AppNotification } from './manager.ts'
import classes from './NotificationToast.module.css'

/**
 * The `Record` makes the compiler demand an icon as soon as a type is added to `NotificationType`.
 */
const ICONS: Record<NotificationType, LucideIcon> = {
  tournament_starting: Clock,
  tournament_started: Play,
  level_change: TrendingUp,
  break_start: Coffee,
  break_end: CirclePlay,
  hand_for_hand: Hand,
  bubble_burst: Sparkles,
  final_table: Crown,
  player_eliminated: UserMinus,
  you_eliminated: Skull,
  prize_won: Trophy,
  ticket_issued: Ticket,
  registration_open: UserPlus,
  registration_closing: CircleAlert,
  rebuy_available: RefreshCw,
  addon_available: Plus,
  deal_proposed: Handshake,
  deal_accepted: CircleCheck,
  tournament_completed: Flag,
  balance_update: Wallet,
  system: Bell,
}

const NOTIFICATION_PRIORITY_COLORS: Record<Priority, string> = {
  low: 'var(--text-quiet)',
  medium: 'var(--text)',
  high: 'var(--warning)',
  critical: 'var(--danger)',
}

interface NotificationToastProps {
  notification: AppNotification
  onDismiss: (id: string) => void
}

/** Then it closes by itself. */
const SHOWN_MS = 5000

export function NotificationToast({ notification, onDismiss }: NotificationToastProps) {
  const { id, type, title, message, priority } = notification
  // The types promise an icon, yet a notification may carry a type at run time that this table
  // lacks; it then gets the bell.
  const Icon = ICONS[type] ?? Bell
  // `NotificationHost` passes a new function on each render. As an effect event the call stays
  // current without being a dependency, which would restart the countdown whenever another card
  // arrives.
  const dismiss = useEffectEvent(() => onDismiss(id))

  // Counts from mounting, and rerenders don't prolong it. Unmounting clears the timer, so a card
  // pushed out early isn't dismissed afterwards.
  useEffect(() => {
    const timer = setTimeout(() => dismiss(), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [])

  // A critical message has the role `alert`, which screen readers announce at once, while `status`
  // waits for a pause. The cast is needed because `CSSProperties` knows no custom properties such
  // as `--priority`.
  return (
    <div
      className={classes.toast}
      data-priority={priority}
      style={{ '--priority': NOTIFICATION_PRIORITY_COLORS[priority] } as React.CSSProperties}
      role={priority === 'critical' ? 'alert' : 'status'}
    >
      <span className={classes.icon}>
        <Icon size={20} aria-hidden />
      </span>
      <div className={classes.words}>
        <p className={classes.title}>{title}</p>
        <p className={classes.message}>{message}</p>
      </div>
      <CloseButton size={44} iconSize={18} aria-label="Закрыть уведомление" onClick={() => onDismiss(id)} />
    </div>
  )
}

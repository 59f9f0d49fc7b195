/*
 * Defines the push events that the settings offer, for the admin and for the players, along with
 * the choice of reminder times. The lists drive the interface: their order is the order on screen,
 * and their keys double as form field names.
 */
import {
  BadgePlus,
  CalendarCheck2,
  ClipboardPen,
  Clock,
  Layers,
  type LucideIcon,
  Medal,
  RefreshCw,
  Scale,
  TrendingUp,
  Trophy,
  UserMinus,
} from 'lucide-react'
import type { AdminPushEvent } from '@/core/notifications/admin-push-texts.ts'
import type { PlayerPushEvent } from '@/core/notifications/club-push-texts.ts'

/**
 * Key narrows the allowed keys to one union of events, so a misspelt key fails the type check. A
 * key left out of a list does not.
 */
export interface PushEvent<Key extends string = string> {
  key: Key
  label: string
  description: string
  /**
   * The component itself, not an element, so the place that draws it sets the size.
   */
  icon: LucideIcon
}

/**
 * EventsCard also looks at 'tournament_reminder' by name, to show the choice of minutes.
 */
export const ADMIN_PUSH_EVENTS: PushEvent<AdminPushEvent>[] = [
  {
    key: 'reentry_request',
    label: 'Re-entry запросы',
    description: 'Когда игрок запрашивает Re-entry',
    icon: RefreshCw,
  },
  {
    key: 'addon_request',
    label: 'Addon запросы',
    description: 'Когда игрок запрашивает доп. набор',
    icon: Layers,
  },
  {
    key: 'new_registration',
    label: 'Новая регистрация',
    description: 'Когда игрок регистрируется на турнир',
    icon: ClipboardPen,
  },
  {
    key: 'tournament_published',
    label: 'Публикация турнира',
    description: 'Подтверждение создания турнира',
    icon: Trophy,
  },
  {
    key: 'tournament_reminder',
    label: 'Напоминание о старте',
    description: 'За выбранное время до начала турнира',
    icon: Clock,
  },
  {
    key: 'table_balance_needed',
    label: 'Балансировка столов',
    description: 'Когда столы нужно выровнять',
    icon: Scale,
  },
  {
    key: 'player_eliminated',
    label: 'Выбытие игрока',
    description: 'Когда игрок выбывает из турнира',
    icon: UserMinus,
  },
]

/**
 * These keys reach further than the switches: they select the default template, form the names of
 * the template fields and give history entries their label.
 */
export const PLAYER_PUSH_EVENTS: PushEvent<PlayerPushEvent>[] = [
  {
    key: 'tournament_new',
    label: 'Новый турнир',
    description: 'При публикации нового турнира — всем членам клуба',
    icon: BadgePlus,
  },
  {
    key: 'tournament_gameday',
    label: 'День турнира',
    description: 'Утреннее напоминание в 10:00 по месту игры',
    icon: CalendarCheck2,
  },
  {
    key: 'tournament_results',
    label: 'Результаты',
    description: 'Персональное уведомление о занятом месте',
    icon: Medal,
  },
  {
    key: 'rating_change',
    label: 'Изменение рейтинга',
    description: 'Персональная дельта RPS после турнира',
    icon: TrendingUp,
  },
]

/**
 * Minutes as strings, because Select compares strings: a stored 120 becomes '120' and shows «2
 * часа». A stored 45 would match no option.
 */
export const REMINDER_TIMES = [
  { value: '15', label: '15 минут' },
  { value: '30', label: '30 минут' },
  { value: '60', label: '1 час' },
  { value: '120', label: '2 часа' },
]

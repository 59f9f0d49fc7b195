/*
 * Keeps the history of notifications and the user's preferences in memory, with copies in
 * `localStorage` that are read once at construction. The methods for single events, such as
 * `prizeWon`, only word a message and hand it to `notify`, which builds the entry, stores it,
 * tells the listeners and then plays the sound and vibrates. Later changes to the history go
 * through `keep`, which replaces the array and saves it.
 */
import { counted, FOR_MINUTES, MINUTES, PLAYERS } from '@/ui/text/format.ts'
import { backendNow } from '../backend/backend-time.ts'
import { createLogger } from '../logger.ts'
import { randomId } from '../random-id.ts'
import { type NotificationType, type Priority, priorityOf, soundOf, VIBRATIONS } from './kinds.ts'

const log = createLogger('NotificationManager')

/**
 * What a caller may add or override. Keys beyond the named ones become part of the entry and are
 * stored with it as JSON, so their values have to survive that.
 */
interface NotificationOptions {
  priority?: Priority
  sound?: boolean
  vibrate?: boolean
  tournamentId?: string
  tournamentName?: string
  [more: string]: unknown
}

export interface AppNotification extends NotificationOptions {
  id: string
  type: NotificationType
  title: string
  message: string
  timestamp: Date
  read: boolean
  priority: Priority
  sound: boolean
  vibrate: boolean
}

/**
 * Stored preferences are laid over these, so a key missing in storage gets its default. The merge
 * is shallow: a stored `categories` replaces the whole object.
 */
const DEFAULT_NOTIFICATION_PREFERENCES = {
  enabled: true,
  sound: true,
  vibrate: true,
  showInApp: true,
  pushEnabled: false,
  categories: { tournaments: true, levels: true, eliminations: true, prizes: true, system: true },
}

type NotificationPreferences = typeof DEFAULT_NOTIFICATION_PREFERENCES

type Listener = (notification: AppNotification) => void

const HISTORY_KEY = 'tournament_notifications'
const PREFERENCES_KEY = 'notification_preferences'
/**
 * Half of full volume; an audio element takes 0 to 1.
 */
const VOLUME = 0.5

/**
 * Groups digits by the locale of the runtime, so the same number may look different on two
 * devices.
 */
const amount = (value: number) => value.toLocaleString()

/** What this device has told its user: a history that survives reloads, with sound and vibration for what is new. */
export class NotificationManager {
  private static instance?: NotificationManager
  private readonly maxNotifications = 100
  private readonly listeners = new Set<Listener>()
  private preferences: NotificationPreferences = DEFAULT_NOTIFICATION_PREFERENCES
  /** The newest first. */
  private notifications: AppNotification[] = []

  /**
   * The manager is built on the first call, so importing this module doesn't touch the storage. A
   * manager made with `new` has its own state and listeners but shares the storage keys.
   */
  static getInstance(): NotificationManager {
    NotificationManager.instance ??= new NotificationManager()
    return NotificationManager.instance
  }

  constructor() {
    this.loadPreferences()
    this.loadNotifications()
  }

  loadPreferences() {
    try {
      const stored = JSON.parse(localStorage.getItem(PREFERENCES_KEY) ?? '{}')
      this.preferences = { ...DEFAULT_NOTIFICATION_PREFERENCES, ...stored }
    } catch (error) {
      // The preferences stay as they were, which during construction means the defaults.
      log.error('Failed to load notification preferences:', error)
    }
  }

  savePreferences(changes: Partial<NotificationPreferences>) {
    this.preferences = { ...this.preferences, ...changes }
    // The whole merged set is written, not just the changes: after `{ sound: false }` the entry
    // also holds `enabled: true`.
    localStorage.setItem(PREFERENCES_KEY, JSON.stringify(this.preferences))
  }

  /**
   * The copy is shallow: its top-level fields can be changed freely, but `categories` is the
   * manager's own object.
   */
  getPreferences = (): NotificationPreferences => ({ ...this.preferences })

  loadNotifications() {
    try {
      const stored: AppNotification[] = JSON.parse(localStorage.getItem(HISTORY_KEY) ?? '[]')
      // JSON turns dates into strings, so each timestamp has to be made a `Date` again.
      this.notifications = stored.map((entry) => ({ ...entry, timestamp: new Date(entry.timestamp) }))
    } catch (error) {
      log.error('Failed to load notifications:', error)
    }
  }

  saveNotifications() {
    try {
      localStorage.setItem(HISTORY_KEY, JSON.stringify(this.notifications.slice(0, this.maxNotifications)))
    } catch (error) {
      log.error('Failed to save notifications:', error)
    }
  }

  /** Call the result to stop. */
  subscribe(listener: Listener): () => void {
    // A set holds a function once: subscribing the same one twice still gives one call, and either
    // result ends it.
    this.listeners.add(listener)
    return () => {
      this.listeners.delete(listener)
    }
  }

  notifyListeners(notification: AppNotification) {
    for (const listener of this.listeners) {
      // The `try` is inside the loop so that a listener that throws doesn't keep the later ones
      // from hearing.
      try {
        listener(notification)
      } catch (error) {
        log.error('Notification listener error:', error)
      }
    }
  }

  notify(
    type: NotificationType,
    title: string,
    message: string,
    options: NotificationOptions = {},
  ): AppNotification {
    // `options` are spread last and so beat the values above them: `hand_for_hand` is `medium` by
    // type, but `handForHand` passes `high`. The time comes from `backendNow` instead of directly
    // from the device's clock.
    const notification: AppNotification = {
      id: randomId(),
      type,
      title,
      message,
      timestamp: new Date(backendNow()),
      read: false,
      priority: this.getPriorityForType(type),
      sound: this.shouldPlaySound(type),
      vibrate: this.preferences.vibrate,
      ...options,
    }
    // The newest goes in front and the cut is at the end, so the 101st entry pushes out the
    // oldest.
    this.notifications = [notification, ...this.notifications].slice(0, this.maxNotifications)
    // Listeners are told after this, so one that calls `getNotifications` or `getUnreadCount`
    // already finds the new entry counted.
    this.saveNotifications()
    this.notifyListeners(notification)
    // Both the entry and the user must want it. A caller's `sound: true` lifts the silence of
    // `balance_update`, but not a preference of `false`.
    if (notification.sound && this.preferences.sound) this.playSound(type)
    if (notification.vibrate && this.preferences.vibrate) this.vibrate(notification.priority)
    return notification
  }

  getPriorityForType = priorityOf

  shouldPlaySound = (type: NotificationType) => type !== 'balance_update'

  playSound(type: NotificationType) {
    // This catches a failure to create the audio; a refusal to play arrives as a rejected promise
    // and needs its own `catch`.
    try {
      const audio = new Audio(soundOf(type))
      audio.volume = VOLUME
      // Browsers refuse until the page was touched.
      audio.play().catch(() => {})
    } catch (error) {
      log.error('Failed to play notification sound:', error)
    }
  }

  vibrate(priority: Priority) {
    try {
      navigator.vibrate?.(VIBRATIONS[priority])
    } catch {
      // A device that can't vibrate is silent.
    }
  }

  /**
   * A new array, so sorting or cutting it leaves the history alone; the entries in it are shared.
   */
  getNotifications = (): AppNotification[] => [...this.notifications]

  getUnreadCount = (): number => this.notifications.filter(({ read }) => !read).length

  /**
   * Changes memory first. If saving fails, that is only logged, and the change holds until the
   * next reload.
   */
  private keep(notifications: AppNotification[]) {
    this.notifications = notifications
    this.saveNotifications()
  }

  markAsRead(id: string) {
    // The entry is replaced, not altered, so lists handed out earlier still show it unread. An
    // unknown `id` changes nothing.
    this.keep(this.notifications.map((entry) => (entry.id === id ? { ...entry, read: true } : entry)))
  }

  markAllAsRead() {
    this.keep(this.notifications.map((entry) => ({ ...entry, read: true })))
  }

  clearAll() {
    this.keep([])
  }

  remove(id: string) {
    this.keep(this.notifications.filter((entry) => entry.id !== id))
  }

  tournamentStarting(tournamentName: string, minutes: number, tournamentId: string) {
    return this.notify(
      'tournament_starting',
      'Турнир скоро начнется',
      `${tournamentName} начнется через ${counted(minutes, FOR_MINUTES)}`,
      { tournamentId, tournamentName },
    )
  }

  levelChange(level: number, smallBlind: number, bigBlind: number, ante: number, tournamentId: string) {
    const blinds = `Блайнды: ${amount(smallBlind)}/${amount(bigBlind)}`
    // An ante of 0 is left out: 100, 200 and 0 give `Блайнды: 100/200`.
    const message = ante ? `${blinds} (анте ${amount(ante)})` : blinds
    return this.notify('level_change', `Уровень ${level}`, message, { tournamentId })
  }

  breakStart(minutes: number, tournamentId: string) {
    return this.notify('break_start', 'Перерыв', `Перерыв ${counted(minutes, MINUTES)}`, { tournamentId })
  }

  handForHand(playersLeft: number, tournamentId: string) {
    const message = `Режим синхронной игры. Осталось ${counted(playersLeft, PLAYERS)}`
    return this.notify('hand_for_hand', 'Hand-for-Hand', message, { tournamentId, priority: 'high' })
  }

  bubbleBurst(tournamentId: string) {
    const message = 'Все оставшиеся игроки в призах!'
    return this.notify('bubble_burst', 'Баббл лопнул!', message, { tournamentId, priority: 'high' })
  }

  finalTable(tournamentId: string) {
    const message = 'Вы попали на финальный стол'
    return this.notify('final_table', 'Финальный стол!', message, { tournamentId, priority: 'high' })
  }

  playerEliminated(playerName: string, place: number, tournamentId: string) {
    const message = `${playerName} занял ${place} место`
    // Without a priority here the type decides; it has no entry in the table, so it is `low`.
    return this.notify('player_eliminated', 'Игрок выбыл', message, { tournamentId })
  }

  youEliminated(place: number, prize: number | undefined, tournamentId: string) {
    // A prize that is `undefined` or 0 leaves just the sentence about the place.
    const message = `Вы заняли ${place} место.${prize ? ` Приз: ${amount(prize)} 💎` : ''}`
    return this.notify('you_eliminated', 'Вы выбыли', message, { tournamentId, priority: 'high' })
  }

  prizeWon(prize: number, place: number, tournamentId: string) {
    const message = `Вы выиграли ${amount(prize)} 💎 (${place} место)`
    return this.notify('prize_won', 'Поздравляем! 🎉', message, { tournamentId, priority: 'high' })
  }

  ticketIssued(value: number, source: string) {
    const message = `Билет на ${amount(value)} 💎 за ${source}`
    // The priority must be given here, since by its type a ticket would be `low`.
    return this.notify('ticket_issued', 'Получен билет! 🎫', message, { priority: 'high' })
  }

  dealProposed(tournamentId: string) {
    const message = 'Рассмотрите предложение о разделе призового фонда'
    return this.notify('deal_proposed', 'Предложена сделка', message, { tournamentId, priority: 'critical' })
  }
}

/**
 * Gives each type of notification an urgency, a sound file and, through the urgency, a vibration
 * pattern. The tables for urgency and sound are partial and keyed by plain strings: a type without
 * an entry is `low`, and its sound is chosen by its name. `VIBRATIONS` is keyed by `Priority`, so
 * a new level there needs a pattern too.
 */
export type Priority = 'low' | 'medium' | 'high' | 'critical'

export type NotificationType =
  | 'tournament_starting'
  | 'tournament_started'
  | 'level_change'
  | 'break_start'
  | 'break_end'
  | 'hand_for_hand'
  | 'bubble_burst'
  | 'final_table'
  | 'player_eliminated'
  | 'you_eliminated'
  | 'prize_won'
  | 'ticket_issued'
  | 'registration_open'
  | 'registration_closing'
  | 'rebuy_available'
  | 'addon_available'
  | 'deal_proposed'
  | 'deal_accepted'
  | 'tournament_completed'
  | 'balance_update'
  | 'system'

/** Most things can wait; these can't, or not as long. */
const PRIORITIES: { [type: string]: Priority } = {
  tournament_starting: 'medium',
  level_change: 'medium',
  hand_for_hand: 'medium',
  rebuy_available: 'medium',
  addon_available: 'medium',
  bubble_burst: 'high',
  final_table: 'high',
  you_eliminated: 'high',
  prize_won: 'high',
  deal_proposed: 'critical',
}

export const priorityOf = (type: string): Priority => PRIORITIES[type] ?? 'low'

const NOTIFICATION_SOUNDS = {
  default: '/sounds/notification.mp3',
  tournament: '/sounds/tournament.mp3',
  prize: '/sounds/prize.mp3',
  alert: '/sounds/alert.mp3',
  level: '/sounds/level.mp3',
}

const OWN_SOUNDS: { [type: string]: keyof typeof NOTIFICATION_SOUNDS } = {
  prize_won: 'prize',
  ticket_issued: 'prize',
  level_change: 'level',
  you_eliminated: 'alert',
  deal_proposed: 'alert',
}

/**
 * A sound of its own comes first, then the tournament sound for names that contain `tournament`,
 * then the default: `tournament_started` gives `/sounds/tournament.mp3`, `break_start` gives
 * `/sounds/notification.mp3`.
 */
export const soundOf = (type: string): string =>
  NOTIFICATION_SOUNDS[OWN_SOUNDS[type] ?? (type.includes('tournament') ? 'tournament' : 'default')]

/** Milliseconds of vibration and pause in turn. */
export const VIBRATIONS: Record<Priority, number[]> = {
  low: [50],
  medium: [100],
  high: [100, 50, 100],
  critical: [200, 100, 200, 100, 200],
}

import type { Tables } from '@/core/backend/database.types.ts'

type Record = Tables<'online_poker_tournaments'>
export type TournamentStatus = Record['status']
/** Null where the player hasn't entered, or has taken his entry back. */
export type OwnStatus = 'registered' | 'playing' | 'eliminated' | null

const OPEN: readonly TournamentStatus[] = ['registration', 'late_registration']
/** Between two hands or two levels, too. */
const IN_PLAY: readonly TournamentStatus[] = [
  'starting',
  'running',
  'break',
  'paused',
  'hand_for_hand',
  'final_table',
]
const TAKES_LATE: readonly TournamentStatus[] = ['running', 'starting', 'break', 'paused']

/** What lobbies list. */
export const LISTED_STATUSES = [...OPEN, ...IN_PLAY]

export const isOpen = (status: TournamentStatus) => OPEN.includes(status)
export const isInPlay = (status: TournamentStatus) => IN_PLAY.includes(status)
/** Also one that was cancelled. */
export const isOver = (status: TournamentStatus) => !isOpen(status) && !isInPlay(status)

export interface EntryRules
  extends Pick<
    Record,
    | 'status'
    | 'buy_in'
    | 'max_players'
    | 'current_level'
    | 'late_registration_enabled'
    | 'late_registration_level'
    | 'is_entry_closed'
    | 'is_in_money'
    | 'is_ending'
    | 'is_tried_out'
    | 'rebuy_enabled'
  > {
  /** Entries that weren't taken back. */
  entry_count: number
}

/** Whether somebody may still come after the start, now or later. Until then the places of those who are out may move back. */
export const isEntryOpen = (
  tournament: Pick<
    EntryRules,
    'status' | 'current_level' | 'late_registration_enabled' | 'late_registration_level' | 'is_entry_closed'
  >,
) =>
  isInPlay(tournament.status) &&
  tournament.late_registration_enabled &&
  !tournament.is_entry_closed &&
  (tournament.current_level ?? 1) <= tournament.late_registration_level

/** Why somebody is out whom no other player has beaten. */
export function findEndByHand(entry: { busted_in: string | null; tournament: Pick<Record, 'is_ending'> }) {
  if (entry.busted_in?.startsWith('by hand')) return 'Администратор снял вас с турнира'
  return entry.busted_in === 'the end' && entry.tournament.is_ending
    ? 'Администратор завершил турнир: места распределены по фишкам'
    : null
}

export const WAITS_FOR_REBUY = 'Выбывший решает о ребае. Если он вернётся, поздняя регистрация откроется'

/** What a player can do about a tournament, or has done: one step, or nothing. */
export type EntryStep =
  | 'enter table'
  | 'register late'
  | 'wait for a rebuy'
  | 'register free'
  | 'register'
  | 'registered'
  | 'eliminated'
  | 'watch'
  | 'tried out'

export function findEntryStep(tournament: EntryRules, own: OwnStatus): EntryStep | null {
  const isRunning = isInPlay(tournament.status)
  if (own === 'eliminated') return isRunning ? 'eliminated' : null
  if (own) return isRunning ? 'enter table' : 'registered'
  const { status, is_in_money, is_ending, is_tried_out } = tournament
  if (is_tried_out) return isRunning ? 'watch' : isOpen(status) ? 'tried out' : null
  const mayComeLate = TAKES_LATE.includes(status) && isEntryOpen(tournament) && !is_ending
  const isLate = mayComeLate && !is_in_money
  // It closes for good as soon as somebody is out who can't come back.
  const mayBeOpened = mayComeLate && is_in_money && tournament.rebuy_enabled
  if (tournament.entry_count >= tournament.max_players) return isRunning ? 'watch' : null
  if (mayBeOpened) return 'wait for a rebuy'
  if (isLate || isOpen(tournament.status))
    return isLate ? 'register late' : tournament.buy_in === 0 ? 'register free' : 'register'
  return isRunning ? 'watch' : null
}

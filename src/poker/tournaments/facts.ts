/*
 * Turns a listed tournament into the short Russian texts that the lobby shows: its start, field,
 * price, level and format, and the reason for a late start. The functions keep no state; where the
 * time matters, the caller passes it in as milliseconds. The delay texts come from a chain of
 * checks whose order decides which reason wins.
 */
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { counted, formatNumber, formatTime, PLAYERS } from '@/ui/text/format.ts'
import type { ListedTournament } from './queries.ts'

type Tournament = ListedTournament

/**
 * The planned start wins, then the end of registration, then the actual start; null if none is
 * set.
 */
export const startOf = ({ scheduled_start_at, registration_end, started_at }: Tournament) =>
  scheduled_start_at ?? registration_end ?? started_at

/** «19:00», on another day «завтра, 19:00». */
export function formatStart(tournament: Tournament, now: number): string {
  const start = startOf(tournament)
  if (!start) return '—'
  const day = nameDay(new Date(start), 'ru', now)
  // For today the first entry becomes false, and the filter drops it together with its comma.
  return [day !== 'сегодня' && day, formatTime(start)].filter(Boolean).join(', ')
}

type Start = Pick<
  Tournament,
  | 'status'
  | 'auto_start'
  | 'scheduled_start_at'
  | 'started_at'
  | 'latest_start'
  | 'min_players'
  | 'buy_in'
  | 'entry_count'
>

/** Why a tournament that should have begun hasn't, and what happens next; null where there is no delay. */
export function findStartDelay(tournament: Start, now: number): [wait: string, next: string] | null {
  const { status, auto_start, scheduled_start_at: planned, latest_start, buy_in } = tournament
  // Must come before the next check, which turns away whatever is not in registration. One
  // cancelled after it had started gets no text.
  if (status === 'cancelled' && !tournament.started_at)
    return ['Турнир не состоялся', buy_in ? 'Взносы вернулись участникам' : 'Записи отменены']
  // With a planned time there is no delay until that moment has passed. Without one, a tournament
  // that starts by itself counts as waiting at once, and one started by hand does not.
  if (status !== 'registration' || (planned ? Date.parse(planned) > now : !auto_start)) return null
  // A game needs two, whatever the minimum says: a minimum of 0 with 1 entry leaves 1 missing.
  // Zero or less means the field is full.
  const missing = Math.max(2, tournament.min_players) - tournament.entry_count
  if (missing > 0)
    return [
      `${missing === 1 ? 'Нужен' : 'Нужно'} ещё ${counted(missing, PLAYERS)}`,
      auto_start
        ? `Турнир начнётся, как только состав наберётся${latest_start ? `, или отменится в ${formatTime(latest_start)}` : '. Запись действует час'}`
        : 'Потом турнир запустит администратор',
    ]
  return auto_start
    ? ['Состав набран', 'Турнир сейчас начнётся']
    : ['Состав набран', 'Турнир запустит администратор']
}

export const formatField = ({ entry_count, max_players }: Tournament) =>
  `${formatNumber(entry_count)}/${formatNumber(max_players)}`

/**
 * A price of 0 reads as FREE, without the diamond.
 */
export const formatPrice = ({ buy_in }: Pick<Tournament, 'buy_in'>) =>
  buy_in ? `${formatNumber(buy_in)} 💎` : 'FREE'

/** To one decimal. */
export const toMinutes = (seconds: number) => Math.round(seconds / 6) / 10

export const formatMinutes = (seconds: number) => `${toMinutes(seconds)}м`

export const formatLevel = ({ current_level }: Tournament) => `Lvl ${current_level ?? 1}`

/**
 * The Record type demands a label for each format, so a new one fails the type check until it is
 * named here.
 */
const FORMATS: Record<Tournament['tournament_format'], string> = {
  freezeout: 'Freezeout',
  rebuy: 'Rebuy',
  addon: 'Addon',
  knockout: 'Knockout',
  pko: 'PKO',
  bounty: 'Bounty',
  satellite: 'Сателлит',
  turbo: 'Turbo',
}

export const formatFormat = ({ tournament_format }: Pick<Tournament, 'tournament_format'>) =>
  FORMATS[tournament_format]

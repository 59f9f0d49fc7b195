/*
 * Turns the fields of a tournament into short texts for display: start, field, price, level and
 * format. The functions keep no state; formatStart takes the current time as a parameter, so the
 * caller can fix what counts as today.
 */
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { formatNumber, formatTime } from '@/ui/format.ts'
import type { ListedTournament } from '../queries.ts'

type Tournament = ListedTournament

/**
 * The planned start goes before the end of registration, and the actual start is the last resort,
 * so a late beginning doesn't change the time shown.
 */
export const startOf = ({ scheduled_start_at, registration_end, started_at }: Tournament) =>
  scheduled_start_at ?? registration_end ?? started_at

/** «19:00», on another day «завтра, 19:00». */
export function formatStart(tournament: Tournament, now = new Date()): string {
  const start = startOf(tournament)
  if (!start) return '—'
  const day = nameDay(new Date(start), 'ru', now)
  // For today the first part is false and is filtered out, which leaves the time without a leading
  // comma.
  return [day !== 'сегодня' && day, formatTime(start)].filter(Boolean).join(', ')
}

export const formatField = ({ participant_count, max_players }: Tournament) =>
  `${formatNumber(participant_count)}/${formatNumber(max_players)}`

export const formatPrice = ({ buy_in }: Pick<Tournament, 'buy_in'>) =>
  buy_in ? `${formatNumber(buy_in)} 💎` : 'FREE'

/**
 * Takes seconds and doesn't round: 600 gives 10м, 90 gives 1.5м.
 */
export const formatMinutes = (seconds: number) => `${seconds / 60}м`

export const formatLevel = ({ current_level }: Tournament) => `Lvl ${current_level ?? 1}`

/**
 * Formats that aren't listed here read as Freezeout.
 */
const FORMATS: Partial<Record<Tournament['tournament_format'], string>> = {
  rebuy: 'Rebuy',
  pko: 'PKO',
  knockout: 'PKO',
  turbo: 'Turbo',
  satellite: 'Satellite',
}

export const formatFormat = ({ tournament_format }: Tournament) => FORMATS[tournament_format] ?? 'Freezeout'

import { formatNumber, formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'
import { entryFee, freePlaces, reentryFee } from '../record/fields.ts'
import { isAhead, isLive } from '../record/statuses.ts'
import type { ListedTournament } from './queries.ts'
import { formatStartCountdown, type LastHour } from './start-time.ts'

export const PLACES = ['место', 'места', 'мест'] as const

/** 12 500 chips are «12.5K», 500 remain «500». */
export const formatStack = (chips: number | null) =>
  chips && chips < 1000 ? `${chips}` : `${(chips ?? 0) / 1000}K`

/** «20 из 90», without a limit «20». */
export const formatField = ({ counts, max_players }: ListedTournament) =>
  max_players
    ? `${formatNumber(counts.entries)} / ${formatNumber(max_players)}`
    : formatNumber(counts.entries)

/** How many places are left, once they are few; null otherwise. */
export function fewPlaces({ status, counts, max_players }: ListedTournament, few = 3): number | null {
  const left = freePlaces({ max_players }, counts.entries + counts.offered)
  return status === 'registration' && left > 0 && left <= few ? left : null
}

const QUICKLY_FILLED = 0.7

/** Whether most places are taken before play begins. */
export const fillsQuickly = ({ status, counts, max_players }: ListedTournament) =>
  !isLive(status) && Boolean(max_players) && counts.entries / (max_players ?? 1) >= QUICKLY_FILLED

/** The day, the time, and how long it is until then. */
export function startFacts({ start_time, status }: ListedTournament, now: number, lastHour?: LastHour) {
  const countdown = isAhead(status) ? formatStartCountdown(Date.parse(start_time) - now, lastHour) : null
  return [formatShortDate(start_time), formatTime(start_time), countdown && `через ${countdown}`]
}

/** What players compare tournaments by; a re-entry only where one is sold. */
export function priceFigures(
  tournament: ListedTournament,
  hasPrize = false,
): [label: string, value: string][] {
  const again = reentryFee(tournament)
  const fee = entryFee(tournament)
  return [
    ['Взнос', formatRubles(fee)],
    ['Стек', formatStack(tournament.starting_chips)],
    ...(again ? [['Re-entry', formatRubles(again)] as [string, string]] : []),
    ...(hasPrize ? [['Призовой', formatRubles(fee * tournament.counts.entries)] as [string, string]] : []),
    ['RPS', formatNumber(tournament.counts.rps_pool)],
  ]
}

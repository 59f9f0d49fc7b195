import dayjs, { type Dayjs } from 'dayjs'
import { entryFee, type FeeColumns } from '@/tournament/record/fields.ts'
import { isFinished, isLive } from '@/tournament/record/statuses.ts'
import { dayOf } from '@/tournament/schedule/filters/filters.ts'

/** The parts of a tournament that a calendar sorts it by. */
interface Dated extends Pick<FeeColumns, 'participation_fee' | 'buy_in'> {
  start_time: string
  status: string
  tournament_format: string | null
  clan_id: string | null
}

const STATUS_CHOICES = {
  registration: (status: string) => status === 'registration',
  active: isLive,
  completed: isFinished,
}

export type StatusChoice = keyof typeof STATUS_CHOICES

export interface CalendarFilter {
  /** None means all of them. */
  clubs: ReadonlySet<string>
  format: string | null
  status: StatusChoice | null
  /** In roubles; an end that nobody has moved excludes nothing. */
  lowestFee: number | null
  highestFee: number | null
}

/** By time: what was announced or moved while the calendar was open stands wherever it came in. */
export const filterEvents = <Event extends Dated>(events: readonly Event[], filter: CalendarFilter) =>
  events
    .filter((event) => {
      const { clubs, format, status, lowestFee, highestFee } = filter
      const fee = entryFee(event)
      return (
        (!clubs.size || clubs.has(event.clan_id ?? '')) &&
        (!format || event.tournament_format === format) &&
        (!status || STATUS_CHOICES[status](event.status)) &&
        fee >= (lowestFee ?? 0) &&
        fee <= (highestFee ?? Number.POSITIVE_INFINITY)
      )
    })
    .sort((one, other) => Date.parse(one.start_time) - Date.parse(other.start_time))

export const countFilters = ({ clubs, format, status, lowestFee, highestFee }: CalendarFilter) =>
  [clubs.size, format, status, lowestFee !== null || highestFee !== null].filter(Boolean).length

export const FEE_STEP = 100
const LEAST_FEE_SCALE = 1000

/** Where the scale of fees ends: a whole step, so that its end can be reached. */
export const feeScaleOf = (events: readonly Dated[]) =>
  Math.ceil(Math.max(LEAST_FEE_SCALE, ...events.map(entryFee)) / FEE_STEP) * FEE_STEP

export function describeMonth(events: readonly Dated[], month: Dayjs) {
  const inMonth = events.filter(({ start_time }) => dayjs(start_time).isSame(month, 'month'))
  return {
    tournaments: inMonth.length,
    clubs: new Set(inMonth.flatMap(({ clan_id }) => clan_id ?? [])).size,
    days: new Set(inMonth.map(dayOf)).size,
    lowestFee: inMonth.length ? Math.min(...inMonth.map(entryFee)) : null,
  }
}

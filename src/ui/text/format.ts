import dayjs from 'dayjs'
import { clock } from './clock.ts'
import 'dayjs/locale/ru'
import relativeTime from 'dayjs/plugin/relativeTime'

dayjs.extend(relativeTime)
/** What builds on `dayjs()`, such as «3 дня назад», goes by the application's clock. */
dayjs.extend((_, { prototype }) => {
  const day = prototype as unknown as { parse(given: { date?: unknown }): void }
  const { parse } = day
  day.parse = function (given) {
    const isNow = given.date === undefined && clock.now
    parse.call(this, isNow ? { ...given, date: new Date(isNow()) } : given)
  }
})
dayjs.locale('ru')

/** Chips, points and counts: 12 500. By hand, since a phone takes a tenth of a second to prepare `Intl`. */
export function formatNumber(value: number | null | undefined): string {
  const whole = Math.round(Math.abs(value ?? 0))
  const digits = String(whole).replace(/\B(?=(\d{3})+$)/g, '\u00A0')
  return whole && Number(value) < 0 ? `-${digits}` : digits
}

/** What is still being read is no zero. */
export const formatKnown = (value: number | null | undefined) => (value == null ? '—' : formatNumber(value))

/** The sign stays on the number's line. */
export const formatRubles = (roubles: number | null | undefined) => `${formatNumber(roubles)}\u00A0₽`

export const formatSigned = (value: number) => (value > 0 ? `+${formatNumber(value)}` : formatNumber(value))

/** The Russian form that goes with a number: plural(3, PLAYERS) is «игрока». */
export function plural(count: number, [one, few, many]: readonly [string, string, string]): string {
  const tens = Math.abs(count) % 100
  const units = tens % 10
  if (tens > 10 && tens < 20) return many
  if (units === 1) return one
  return units >= 2 && units <= 4 ? few : many
}

export const counted = (count: number, forms: readonly [string, string, string]) =>
  `${formatNumber(count)} ${plural(count, forms)}`

export const PLAYERS = ['игрок', 'игрока', 'игроков'] as const
export const CLUBS = ['клуб', 'клуба', 'клубов'] as const
/** After «на». */
export const FOR_PLAYERS = ['игрока', 'игрока', 'игроков'] as const
/** After «из», «у» and «для». */
export const OF_PLAYERS = ['игрока', 'игроков', 'игроков'] as const
export const PARTICIPANTS = ['участник', 'участника', 'участников'] as const
export const OF_PARTICIPANTS = ['участника', 'участников', 'участников'] as const
export const TOURNAMENTS = ['турнир', 'турнира', 'турниров'] as const
export const GAMES = ['игра', 'игры', 'игр'] as const
export const MINUTES = ['минута', 'минуты', 'минут'] as const
/** After «на» and «через». */
export const FOR_MINUTES = ['минуту', 'минуты', 'минут'] as const
export const CHIPS = ['фишка', 'фишки', 'фишек'] as const
export const VICTORIES = ['победа', 'победы', 'побед'] as const

type Moment = string | number | Date | null | undefined

const formatted = (pattern: string) => (at: Moment) =>
  at && dayjs(at).isValid() ? dayjs(at).format(pattern) : '—'

const HALF_YEAR_MS = 183 * 86_400_000

/** No day of the same name is nearer, so it needs no year. */
export const isNear = (at: Moment) => Math.abs(dayjs(at).diff()) < HALF_YEAR_MS

const shortened = (near: string, far: string) => (at: Moment) => formatted(isNear(at) ? near : far)(at)

export const formatDate = formatted('D MMMM YYYY')
export const formatDayOfYear = formatted('D MMM YYYY')
export const formatMonth = formatted('MMM YY')
/** As it stands after «с»: июня 26. */
export const formatSinceMonth = (at: Moment) => formatted('D MMM YY')(at).replace(/^\d+ /, '')
export const formatShortDate = shortened('D MMM', 'D MMM YYYY')
export const formatWeekday = formatted('dd')
export const formatTime = formatted('HH:mm')
/** Where seconds count: 14:05:09. */
export const formatClockTime = formatted('HH:mm:ss')
export const formatDateTime = shortened('D MMM, HH:mm', 'D MMM YYYY, HH:mm')
/** Where there is little room: 25.12, 14:05. */
export const formatDayTime = shortened('DD.MM, HH:mm', 'DD.MM.YY, HH:mm')

/** «3 дня назад», «через час». */
export const formatAgo = (at: Moment) => (at && dayjs(at).isValid() ? dayjs(at).fromNow() : '—')

/** 65 → 1:05, 3905 → 1:05:05. */
export function formatDuration(seconds: number): string {
  const left = Math.max(0, Math.floor(seconds))
  const two = (value: number) => String(value).padStart(2, '0')
  const hours = Math.floor(left / 3600)
  const minutes = Math.floor(left / 60) % 60
  return hours ? `${hours}:${two(minutes)}:${two(left % 60)}` : `${minutes}:${two(left % 60)}`
}

const BYTES_IN_UNIT = 1024

/** 1536 → 1.5 KB. */
export function formatBytes(bytes: number, smallest = 'B'): string {
  const units = [smallest, 'KB', 'MB', 'GB', 'TB']
  const unit = Math.min(
    units.length - 1,
    Math.max(0, Math.floor(Math.log2(bytes) / Math.log2(BYTES_IN_UNIT))),
  )
  return `${Number((bytes / BYTES_IN_UNIT ** unit).toFixed(2))} ${units[unit]}`
}

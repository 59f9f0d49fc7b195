/*
 * Puts a start into short words: a calendar day by name or date, and the time left as its two
 * largest units. Both functions take the moment or the remainder from the caller, though the
 * choice to show the year rests on isNear.
 */
import dayjs from 'dayjs'
import 'dayjs/locale/ru'
import type { Language } from '@/core/texts/texts.ts'
import { isNear } from '@/ui/text/format.ts'

const WORDS = {
  ru: { near: ['сегодня', 'завтра'], day: 'dd, D MMM' },
  en: { near: ['today', 'tomorrow'], day: 'ddd, MMM D' },
}

/** «сегодня», «завтра», «пт, 3 янв.»: the day as people name it. */
export function nameDay(at: Date, language: Language, now: number): string {
  const { near, day } = WORDS[language]
  // Whole calendar days are compared, not hours: from 23:00 to 01:00 the next day is 1, so
  // «завтра». A past day or one further ahead finds no word and falls back to the date.
  const start = dayjs(at)
  return (
    near[start.startOf('day').diff(dayjs(now).startOf('day'), 'day')] ??
    start.locale(language).format(isNear(at) ? day : `${day} YYYY`)
  )
}

const MINUTE_MS = 60_000
export const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

const LAST_HOUR = {
  word: (minutes: number) => `${minutes} мин`,
  letter: (minutes: number) => `${minutes}м`,
  seconds: (minutes: number, seconds: number) => `${minutes ? `${minutes}м ` : ''}${seconds}с`,
}

export type LastHour = keyof typeof LAST_HOUR

/** «1д 3ч», «2ч 5м», then «45 мин», «45м» or «45м 12с»; null once the start has passed. */
export function formatStartCountdown(ms: number, lastHour: LastHour = 'letter'): string | null {
  if (ms <= 0) return null
  // Each unit is floored and smaller ones are dropped: 1640 minutes are 1 day, 3 hours and 20
  // minutes, shown as «1д 3ч».
  const days = Math.floor(ms / DAY_MS)
  const hours = Math.floor((ms % DAY_MS) / HOUR_MS)
  const minutes = Math.floor((ms % HOUR_MS) / MINUTE_MS)
  if (days) return `${days}д ${hours}ч`
  if (hours) return `${hours}ч ${minutes}м`
  // Only under an hour does the style matter: 2,712,000 ms leave 45 minutes and 12 seconds.
  return LAST_HOUR[lastHour](minutes, Math.floor((ms % MINUTE_MS) / 1000))
}

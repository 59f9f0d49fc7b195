import dayjs from 'dayjs'
import 'dayjs/locale/ru'
import type { Language } from '@/core/texts/texts.ts'

const WORDS = {
  ru: { near: ['сегодня', 'завтра'], day: 'dd, D MMM' },
  en: { near: ['today', 'tomorrow'], day: 'ddd, MMM D' },
}

/** «сегодня», «завтра», «пт, 3 янв.»: the day as people name it. */
export function nameDay(at: Date, language: Language, now = new Date()): string {
  const { near, day } = WORDS[language]
  const start = dayjs(at)
  return (
    near[start.startOf('day').diff(dayjs(now).startOf('day'), 'day')] ?? start.locale(language).format(day)
  )
}

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

/** «1д 3ч», «2ч 5м», «45 мин»; null once the start has passed. */
export function formatStartCountdown(ms: number): string | null {
  if (ms <= 0) return null
  const days = Math.floor(ms / DAY_MS)
  const hours = Math.floor((ms % DAY_MS) / HOUR_MS)
  const minutes = Math.floor((ms % HOUR_MS) / MINUTE_MS)
  if (days) return `${days}д ${hours}ч`
  return hours ? `${hours}ч ${minutes}м` : `${minutes} мин`
}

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

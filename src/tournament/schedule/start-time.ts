const DAY_MS = 24 * 3600 * 1000

const midnight = (at: Date) => new Date(at).setHours(0, 0, 0, 0)

/** «сегодня», «завтра», «пт, 3 янв.»: the day as people name it. */
export function nameDay(at: Date, language: string, now = new Date()): string {
  const days = Math.round((midnight(at) - midnight(now)) / DAY_MS)
  if (days === 0 || days === 1) {
    return new Intl.RelativeTimeFormat(language, { numeric: 'auto' }).format(days, 'day')
  }
  return at.toLocaleDateString(language, { weekday: 'short', day: 'numeric', month: 'short' })
}

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** Moscow keeps one time all year. */
const MOSCOW = 3 * 60 * MINUTE

export const minutesAfter = (date: Date, minutes: number) => new Date(date.getTime() + minutes * MINUTE)

/** Tournaments are announced for full quarters of an hour. */
export const quarterBefore = (date: Date) =>
  new Date(Math.floor(date.getTime() / (15 * MINUTE)) * 15 * MINUTE)

/** A time of day in Moscow, so many days from today. */
export function moscowTime(now: Date, days: number, time: string): Date {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  const midnight = Math.floor((now.getTime() + MOSCOW) / DAY) * DAY - MOSCOW
  return minutesAfter(new Date(midnight + days * DAY), hours * 60 + minutes)
}

/** Days until a weekday comes (0 is Sunday), a week for today's own. */
export function daysUntil(now: Date, weekday: number): number {
  const today = new Date(now.getTime() + MOSCOW).getUTCDay()
  return (weekday - today + 7) % 7 || 7
}

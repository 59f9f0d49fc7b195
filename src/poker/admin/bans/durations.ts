import dayjs from 'dayjs'

/** How long somebody may be barred. Whole days end at the same time of day, also when the clocks change. */
export const DURATIONS = [
  { value: '1h', label: '1 час', count: 1, unit: 'hour' },
  { value: '24h', label: '24 часа', count: 1, unit: 'day' },
  { value: '7d', label: '7 дней', count: 7, unit: 'day' },
  { value: '30d', label: '30 дней', count: 30, unit: 'day' },
  { value: 'permanent', label: 'Навсегда' },
] as const

export type Duration = (typeof DURATIONS)[number]['value']

/** Undefined for a ban without an end. */
export function expiryOf(duration: Duration, now: number): string | undefined {
  const chosen = DURATIONS.find(({ value }) => value === duration)
  return chosen && 'unit' in chosen ? dayjs(now).add(chosen.count, chosen.unit).toISOString() : undefined
}

const HOUR_MS = 3_600_000
const UNITS = [
  { below: HOUR_MS, step: HOUR_MS / 60, unit: 'мин' },
  { below: 24 * HOUR_MS, step: HOUR_MS, unit: 'ч' },
  { below: Number.POSITIVE_INFINITY, step: 24 * HOUR_MS, unit: 'дн' },
]

export function formatLeft(expiresAt: string | null, now: number): string {
  if (!expiresAt) return 'Навсегда'
  const left = Date.parse(expiresAt) - now
  const fitting = UNITS.find(({ below }) => left < below)
  return left < 0 || !fitting ? 'Истек' : `${Math.round(left / fitting.step)} ${fitting.unit}`
}

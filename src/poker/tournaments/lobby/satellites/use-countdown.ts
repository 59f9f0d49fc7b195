/*
 * Splits the time left until a moment into days, hours, minutes and seconds, and never goes below
 * zero.
 */
import { useNow } from '@/core/device/use-now.ts'

export function timeUntil(target: string | Date | null | undefined, now: number) {
  // An unreadable date gives NaN, which `Math.max` passes on and `|| 0` turns into zero.
  const total = Math.max(0, (target ? new Date(target).getTime() : now) - now) || 0
  const seconds = Math.floor(total / 1000)
  return {
    days: Math.floor(seconds / 86_400),
    hours: Math.floor(seconds / 3600) % 24,
    minutes: Math.floor(seconds / 60) % 60,
    seconds: seconds % 60,
    total,
  }
}

/** How long it is until a moment, by the second. */
export const useCountdown = (target: string | Date | null | undefined) => timeUntil(target, useNow('second'))

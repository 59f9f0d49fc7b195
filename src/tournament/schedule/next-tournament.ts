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

const WIDEST_PX = 80
/** A card that was pulled further than this shows its action. */
const SHOWS_AFTER_PX = 60
const SHOWN_PX = 72

/** Where a card may be pulled to, and where it comes to rest. */
export const PULL_RANGE = { left: -WIDEST_PX, right: 0 }
export const restAfterPull = (x: number) => (x < -SHOWS_AFTER_PX ? -SHOWN_PX : 0)

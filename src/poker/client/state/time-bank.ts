import type { Snapshot } from '../../protocol.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'

/** So near its end a turn is over for whoever looks at it. */
export const OVER_MS = 500

/**
 * The time bank begins here at once when one's own time is over, though the server's word for it is still on its
 * way. Null where there is nothing left in it.
 */
export function openTimeBank({ timeBankSeconds, players, mySeat }: Snapshot, now: number): Turn | null {
  const saved = players.find(({ seatNumber }) => seatNumber === mySeat)?.timeBank ?? 0
  const length = Math.min(timeBankSeconds, saved)
  return length > 0 ? { endsAt: now + length * 1000, length, isTimeBank: true } : null
}

/** 1:05, or 9s. */
export function formatTimeBank(seconds: number): string {
  const minutes = Math.floor(seconds / 60)
  const rest = Math.floor(seconds % 60)
  return minutes ? `${minutes}:${String(rest).padStart(2, '0')}` : `${rest}s`
}

type TimeBankLevel = 'empty' | 'low' | 'half' | 'full'

export function timeBankLevel(seconds: number, initial: number): TimeBankLevel {
  if (seconds <= 0) return 'empty'
  const share = initial > 0 ? seconds / initial : 0
  if (share < 0.25) return 'low'
  return share < 0.5 ? 'half' : 'full'
}

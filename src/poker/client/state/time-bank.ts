import type { Snapshot } from '../../protocol.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'

/** With so little time left a turn is shown as over. */
export const OVER_MS = 500

/**
 * The viewer's time bank, shown as soon as his turn's time is over, before the server's message about it arrives.
 * Null where nothing is left in it.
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

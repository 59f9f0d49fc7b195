import { useNow } from '@/core/device/use-now.ts'
import type { OnlineTournament } from '../queries.ts'

type Level = Pick<OnlineTournament, 'status' | 'level_end_at' | 'seconds_left'>

/** Seconds to the next level; a pause holds them. Null where the level has no end. */
export function useLevelTime({ status, level_end_at, seconds_left }: Level): number | null {
  const now = useNow('second')
  if (status === 'paused') return seconds_left
  return level_end_at ? Math.max(0, Math.floor((Date.parse(level_end_at) - now) / 1000)) : null
}

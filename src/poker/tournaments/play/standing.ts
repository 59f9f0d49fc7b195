import { sum } from '@/core/sum.ts'
import type { OnlineEntry } from '../queries.ts'

type Stack = Pick<OnlineEntry, 'player_id' | 'status' | 'chips'>

export const inBigBlinds = (chips: number, bigBlind: number | null) =>
  bigBlind ? Math.floor(chips / bigBlind) : 0

/**
 * How the field stands, and one player in it; those with as much as he has share his place. His table knows his stack in
 * the middle of a hand.
 */
export function findStanding(
  entries: readonly Stack[],
  playerId: string | null,
  bigBlind: number | null,
  stack?: number,
) {
  const playing = entries.filter(({ status }) => status === 'playing')
  const average = playing.length ? Math.round(sum(playing.map(({ chips }) => chips)) / playing.length) : 0
  const own = playing.find(({ player_id }) => player_id === playerId)
  return {
    playersLeft: playing.length,
    average,
    averageInBlinds: bigBlind ? Math.round(average / bigBlind) : 0,
    own: own && {
      position: 1 + playing.filter(({ chips }) => chips > own.chips).length,
      bigBlinds: inBigBlinds(stack ?? own.chips, bigBlind),
    },
  }
}

/** How much room a stack leaves for play. */
export const depthOf = (bigBlinds: number) =>
  bigBlinds >= 30 ? 'deep' : bigBlinds >= 15 ? 'middle' : bigBlinds >= 10 ? 'short' : 'critical'

interface LateEntries {
  current_level: number | null
  late_registration_enabled: boolean
  late_registration_level: number
  is_entry_closed: boolean
}

const TOLD_LEVELS = 3

/** In how many levels late registration closes; null while that is far off, and after it. */
export function findLevelsToEnter(tournament: LateEntries): number | null {
  const { current_level, late_registration_enabled, late_registration_level, is_entry_closed } = tournament
  if (!late_registration_enabled || is_entry_closed || !current_level) return null
  const levels = late_registration_level - current_level + 1
  return levels > 0 && levels <= TOLD_LEVELS ? levels : null
}

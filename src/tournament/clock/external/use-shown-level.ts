/*
 * Joins the clock's record with the list of levels. The level number picked from the clock finds
 * its entry in the list; without an entry, blinds and length come from the record, while ante and
 * break become 0 and false.
 */
import type { BlindLevel } from '../clock.ts'
import { levelsAround, projectBlinds } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import type { ExternalTimer } from './external-timer.ts'

export type ShownLevel = ReturnType<typeof useShownLevel>

/** The level being played and the one after it. What a structure lacks comes from the record. */
export function useShownLevel(timer: ExternalTimer, levels: readonly BlindLevel[]) {
  // Until the timer has a record to show, this gives level 1, with blinds 0/0 and length 0.
  const number = useClock(timer, ({ shown }) => shown?.current_level ?? 1)
  const small_blind = useClock(timer, ({ shown }) => shown?.current_small_blind ?? 0)
  const big_blind = useClock(timer, ({ shown }) => shown?.current_big_blind ?? 0)
  const recordedLength = useClock(timer, ({ shown }) => shown?.timer_duration ?? 0)
  const { current, next } = levelsAround(levels, number)
  const blinds = current ?? { small_blind, big_blind }
  return {
    number,
    isBreak: current?.is_break ?? false,
    blinds,
    ante: current?.ante ?? 0,
    length: current?.duration ?? recordedLength,
    next,
    nextBlinds: next ?? projectBlinds(blinds, 1.5),
  }
}

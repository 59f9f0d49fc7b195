import { type ClockColumns, type ClockLevel, fullLength, isBreakCalled } from './clock.ts'
import { findPlayedNumber, isInBreak, levelsAround, UNREAD_LEVELS } from './levels.ts'
import { useClock, type Watched } from './use-clock.ts'

type LevelClock = Watched<{ levels: readonly ClockLevel[]; shown: ClockColumns }>

/** The level being played with its neighbours. It changes with the level, not with the seconds. */
export function useLevel(clock: LevelClock) {
  const levels = useClock(clock, (state) => state.levels)
  const number = useClock(clock, ({ shown }) => shown.current_level ?? 1)
  const small_blind = useClock(clock, ({ shown }) => shown.current_small_blind ?? 0)
  const big_blind = useClock(clock, ({ shown }) => shown.current_big_blind ?? 0)
  const storedLength = useClock(clock, ({ shown }) => fullLength(shown))
  const isBreak = useClock(clock, ({ levels, shown }) => isInBreak(levels, shown))
  const isCalledBreak = useClock(clock, ({ shown }) => isBreakCalled(shown))
  const { current, next } = levelsAround(levels, findPlayedNumber(levels, number, { small_blind, big_blind }))
  return {
    levels,
    /** Until then the levels to come are unknown. */
    isStructureRead: levels !== UNREAD_LEVELS,
    number,
    /** What is played after this one: after a break in the middle of a level that level. */
    next: isCalledBreak ? current : next,
    isBreak,
    blinds: current?.is_break === isBreak ? current : { small_blind, big_blind },
    ante: current?.ante ?? 0,
    /** Seconds. */
    length: isCalledBreak ? storedLength : current?.duration || storedLength,
  }
}

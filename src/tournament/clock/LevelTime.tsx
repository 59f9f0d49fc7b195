import { isLive } from '../record/statuses.ts'
import { clockText } from './levels.ts'
import type { RunningClock } from './tournament-clock.ts'
import { useClock } from './use-clock.ts'
import { useLevel } from './use-level.ts'

/** The level and its time left in one short line, for pages that show no clock; nothing before and after play. */
export function LevelTime({ clock, word = 'L' }: { clock: RunningClock; word?: string }) {
  const seconds = useClock(clock, (state) => state.currentTime)
  const isShown = useClock(clock, ({ shown }) => isLive(shown.status))
  const { number, isBreak } = useLevel(clock)
  return (
    isShown && (
      <strong className="figures" style={{ flex: 'none' }}>
        {isBreak ? 'Перерыв' : `${word}${number}`} · {clockText(seconds)}
      </strong>
    )
  )
}

/*
 * Sorts a clock's reading into one of five words for its colour, asking the status before the
 * seconds.
 */
import { isLive, isOver } from '../../record/statuses.ts'
import { isRunning } from '../clock.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { useClock } from '../use-clock.ts'

const SOON_SECONDS = 300
const LAST_SECONDS = 30

/** How a clock's figure is coloured. */
export const useUrgency = (clock: RunningClock) =>
  useClock(clock, ({ shown, currentTime }) => {
    if (isOver(shown.status)) return 'over'
    if (!isRunning(shown) && isLive(shown.status)) return 'paused'
    // Each bound belongs to the nearer word: 300 gives 'soon', 30 gives 'now'.
    if (currentTime > SOON_SECONDS) return 'calm'
    return currentTime > LAST_SECONDS ? 'soon' : 'now'
  })

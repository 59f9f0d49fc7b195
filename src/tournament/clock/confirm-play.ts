import { toast } from '@/ui/feedback/toast.ts'
import { confirmStart, type Planned } from '../record/confirm-start.tsx'
import { isAhead } from '../record/statuses.ts'
import { isRunning } from './clock.ts'
import type { RunningClock } from './engine/tournament-clock.ts'
import { standingText } from './levels.ts'

/**
 * True when play may begin, go on or stand still as the director has tapped. Where he was asked first, a colleague may have begun it
 * meanwhile: the same tap would stop it then.
 */
export async function confirmPlay(clock: RunningClock, tournament: Planned): Promise<boolean> {
  const { shown: before } = clock.getState()
  if (!(await confirmStart(tournament))) return false
  const { shown: now } = clock.getState()
  if (now.status === before.status && isRunning(now) === isRunning(before)) return true
  toast.info('Турнир уже изменил другой директор', isRunning(now) ? 'Часы идут' : standingText(now.status))
  return false
}

/** The clock's large button. Before play has begun it can only mean the start, whatever others have just done. */
export async function toggleClock(clock: RunningClock, tournament: Planned) {
  if (!(await confirmPlay(clock, tournament))) return
  if (isAhead(tournament.status)) clock.dispatch({ type: 'start' })
  else clock.onToggleTimer()
}

import { InHeader } from '@/core/panel/InHeader.tsx'
import { isLive } from '../../record/statuses.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { blindsText, clockText } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import classes from './ClockBar.module.css'
import { useUrgency } from './use-urgency.ts'

/** Time, blinds and next blinds in the panel's header, in sight wherever the page is scrolled to; nothing before and after play. */
export function ClockBar({ clock }: { clock: RunningClock }) {
  const seconds = useClock(clock, ({ currentTime }) => currentTime)
  const isShown = useClock(clock, ({ shown }) => isLive(shown.status))
  const urgency = useUrgency(clock)
  const { blinds, next, isBreak } = useLevel(clock)
  if (!isShown) return null
  return (
    <InHeader>
      <p className={classes.bar} data-urgency={urgency}>
        <strong className="display">{clockText(seconds)}</strong>
        <b className="display">{isBreak ? <span>Перерыв</span> : blindsText(blinds)}</b>
        {next && <span>Далее {next.is_break ? 'перерыв' : blindsText(next)}</span>}
      </p>
    </InHeader>
  )
}

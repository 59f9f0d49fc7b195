import { AlarmClock } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import classes from './TimeBankBadge.module.css'
import { getTimerPhase, type Turn } from './turn.ts'

/** Who plays on his saved time sees how much of it is left. */
export function TimeBankBadge({ turn }: { turn: Turn }) {
  const left = Math.ceil((turn.endsAt - useNow('second')) / 1000)
  const seconds = Math.max(0, Math.min(left, turn.length))
  return (
    <span className={classes.badge} data-phase={getTimerPhase(seconds, true)} title="Тайм-банк">
      <AlarmClock aria-hidden />
      <b key={seconds}>{seconds}s</b>
    </span>
  )
}

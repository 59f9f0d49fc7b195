import { useNow } from '@/core/device/use-now.ts'
import { type ClockColumns, isRunning, secondsLeft } from '../clock.ts'
import { clockText } from '../levels.ts'
import { CLUB_SCREEN } from '../screens.ts'
import classes from './ClockComparison.module.css'

/** Two clocks side by side, as they stand or run. */
export function ClockComparison({ own, stored }: { own: ClockColumns; stored: ClockColumns }) {
  const now = useNow('second')
  return (
    <span className={classes.clocks}>
      {[
        { name: 'На этом устройстве', clock: own },
        { name: 'В зале', clock: stored },
      ].map(({ name, clock }) => (
        <span key={name}>
          {name}
          <strong className="display">{clockText(secondsLeft(clock, now, CLUB_SCREEN.defaultLength))}</strong>
          Уровень {clock.current_level ?? 1}, {isRunning(clock) ? 'часы идут' : 'часы стоят'}
        </span>
      ))}
    </span>
  )
}

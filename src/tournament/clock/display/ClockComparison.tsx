/*
 * Shows a device's own clock next to the stored one, with time left, level number and whether each
 * runs. Both records are first carried forward by `clockAt`, so levels that ended since they were
 * kept are already passed.
 */
import { useNow } from '@/core/device/use-now.ts'
import { type ClockColumns, type ClockLevel, isRunning, secondsLeft } from '../clock.ts'
import { clockAt } from '../clock-at.ts'
import { clockText } from '../levels.ts'
import classes from './ClockComparison.module.css'

interface ClockComparisonProps {
  own: ClockColumns
  stored: ClockColumns
  levels: readonly ClockLevel[]
}

/** Two clocks side by side, as they stand or run. */
export function ClockComparison({ own, stored, levels }: ClockComparisonProps) {
  const now = useNow('second')
  // Both use the same `now`, so a difference between the figures comes from the records alone.
  const clocks = [
    { name: 'На этом устройстве', clock: clockAt(own, levels, now) },
    { name: 'В зале', clock: clockAt(stored, levels, now) },
  ]
  return (
    <span className={classes.clocks}>
      {clocks.map(({ name, clock }) => (
        <span key={name}>
          {name}
          <strong className="display">{clockText(secondsLeft(clock, now))}</strong>
          Уровень {clock.current_level ?? 1}, {isRunning(clock) ? 'часы идут' : 'часы стоят'}
        </span>
      ))}
    </span>
  )
}

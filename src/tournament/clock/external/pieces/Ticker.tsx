/*
 * Puts the main facts of the tournament into one line and draws it three times in a row. The
 * copies are hidden from screen readers, which would otherwise read the same facts three times.
 */
import { platformName } from '@/core/site/platform-name.ts'
import { formatRps } from '../../../record/money.ts'
import type { ClockLevel } from '../../clock.ts'
import { blindsText } from '../../levels.ts'
import type { Counts } from '../use-external-timer-data.ts'
import classes from './Ticker.module.css'

interface TickerProps {
  name: string
  /** None during a break. */
  blinds: Pick<ClockLevel, 'small_blind' | 'big_blind'> | null
  counts: Counts | undefined
  state: string
}

/** Two equal groups follow the first, so that the line never ends. */
const GROUPS = ['shown', 'next', 'after']

export function Ticker({ name, blinds, counts, state }: TickerProps) {
  // Spreading an empty array drops an entry whole, so a break or missing counts leave no gap. The
  // texts also serve as React keys, so no two entries may be equal.
  const entries = [
    `♠ ${platformName().toUpperCase()}`,
    name,
    ...(blinds ? [`Блайнды: ${blindsText(blinds)}`] : []),
    ...(counts ? [`Призовой фонд: ${formatRps(counts.rpsPool)}`, `Игроков: ${counts.activePlayers}`] : []),
    `♣ ${state.toUpperCase()}`,
  ]
  return (
    <div className={classes.ticker} aria-hidden>
      <div className={classes.line}>
        {GROUPS.map((group) => (
          <div key={group} className={classes.group}>
            {entries.map((entry) => (
              <span key={entry}>{entry}</span>
            ))}
          </div>
        ))}
      </div>
    </div>
  )
}

/*
 * Draws a short stretch of the blind structure around the current level, with breaks as a cup and
 * levels as their number, blinds and ante. levelStrip picks the rows, and each row is then marked
 * by comparing its number with the current one: at level 4, row 3 is played and row 4 is the
 * current step.
 */
import { Coffee } from 'lucide-react'
import { formatNumber } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import type { BlindLevel } from '../clock.ts'
import { blindsText, levelStrip } from '../levels.ts'
import classes from './LevelStrip.module.css'

const SHOWN_LEVELS = 9

/** Where in the structure the tournament stands. */
export function LevelStrip({ levels, current }: { levels: readonly BlindLevel[]; current: number }) {
  // Without levels there is no empty navigation landmark for a screen reader to announce.
  if (!levels.length) return null
  // hasMore adds the closing dots, which are hidden from screen readers.
  const { shown, hasMore } = levelStrip(levels, current, SHOWN_LEVELS)
  return (
    <nav className={classes.panel} aria-label="Уровни">
    <ol className={classes.strip}>
      {shown.map((row) => (
        <li
          key={row.level}
          aria-current={row.level === current ? 'step' : undefined}
          data-played={row.level < current || undefined}
        >
          {row.is_break ? (
            <>
              <Coffee size="1.4rem" aria-hidden /> Перерыв
            </>
          ) : (
            <>
              <small>{row.level}</small>
              <b className="display">{blindsText(row)}</b>
              {row.ante > 0 && <span>+{formatNumber(row.ante)}</span>}
            </>
          )}
          {row.level === current && <LiveDot />}
        </li>
      ))}
      {hasMore && <li aria-hidden>···</li>}
    </ol>
    </nav>
  )
}

/*
 * Draws a stretch of the level structure as a list, with the current level marked. The strip of
 * rows is cut by levelStrip, and each row is then compared with the current number to tell whether
 * it has been played, is being played or is still to come.
 */
import { Coffee } from 'lucide-react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { blindsText, levelStrip } from '../../levels.ts'
import { useLevel } from '../../use-level.ts'
import type { ExternalTimer } from '../external-timer.ts'
import classes from './LevelLine.module.css'

const SHOWN_LEVELS = 9

/** Where in the structure the tournament stands, in one line across the screen. */
export function LevelLine({ timer }: { timer: ExternalTimer }) {
  // At number 5, row 4 gets data-played, row 5 gets aria-current and the live dot, and row 6 gets
  // neither.
  const { levels, number } = useLevel(timer)
  const { shown, hasMore } = levelStrip(levels, number, SHOWN_LEVELS)
  // Without rows the whole nav is left out, so no empty landmark remains.
  if (!shown.length) return null
  return (
    <nav className={classes.panel} aria-label="Уровни">
      <ol className={classes.strip}>
        {shown.map((row) => (
          <li
            key={row.level}
            aria-current={row.level === number ? 'step' : undefined}
            data-played={row.level < number || undefined}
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
            {row.level === number && <LiveDot />}
          </li>
        ))}
        {hasMore && <li aria-hidden>···</li>}
      </ol>
    </nav>
  )
}

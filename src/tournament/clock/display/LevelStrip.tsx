/*
 * Lists a few levels of the structure around the current one, marking those already played and the
 * one in play. `levelStrip` picks the part to show, and the component only draws it.
 */
import { Coffee } from 'lucide-react'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { blindsText, levelStrip } from '../levels.ts'
import { useLevel } from '../use-level.ts'
import classes from './LevelStrip.module.css'

/**
 * The limit handed to `levelStrip`; the dots for further levels are an item of their own and come
 * on top of it.
 */
const SHOWN = 5

/** Where play stands in the structure, and what comes next. */
export function LevelStrip({ clock }: { clock: RunningClock }) {
  const { levels, number } = useLevel(clock)
  const { shown, hasMore } = levelStrip(levels, number, SHOWN)
  // An empty list would still be announced by its label, so nothing is drawn at all.
  if (!shown.length) return null
  return (
    <ol className={classes.strip} aria-label="Ближайшие уровни">
      {shown.map(({ level, is_break, ante, ...blinds }) => (
        <li
          key={level}
          data-past={level < number || undefined}
          aria-current={level === number ? 'step' : undefined}
        >
          <span className={classes.name}>
            {level === number && <LiveDot />}
            {is_break ? <Coffee size={16} aria-hidden /> : `L${level}`}
          </span>
          <span className="figures">
            {is_break ? 'Перерыв' : blindsText(blinds)}
            {!is_break && ante > 0 && <small> +{formatNumber(ante)}</small>}
          </span>
        </li>
      ))}
      {hasMore && <li className={classes.more}>···</li>}
    </ol>
  )
}

/*
 * Draws the full announcement of a level from its props alone, holding no state or timer, so
 * whoever renders it decides when it appears and goes. The level number picks a variant, whose
 * name, delay and piece count reach the stylesheet as data attributes and custom properties.
 */
import { Coffee } from 'lucide-react'
import type { CSSProperties } from 'react'
import { formatNumber } from '@/ui/format.ts'
import { blindsText } from '../levels.ts'
import classes from './ExternalTimerLevelTransition.module.css'

interface Variant {
  name: 'FadeThroughBlack' | 'VerticalReveal' | 'RadialPulse' | 'LightWipe' | 'ZoomThrough'
  /** Seconds until its caption appears. */
  delay: number
  /** Parts of its motif. */
  pieces: number
}

/** One after another, level by level. */
const LEVEL_TRANSITIONS: Variant[] = [
  { name: 'FadeThroughBlack', delay: 0.4, pieces: 1 },
  { name: 'VerticalReveal', delay: 0.5, pieces: 2 },
  { name: 'RadialPulse', delay: 0.4, pieces: 3 },
  { name: 'LightWipe', delay: 0.6, pieces: 2 },
  { name: 'ZoomThrough', delay: 0.35, pieces: 4 },
]

interface LevelTransitionProps {
  level: number
  smallBlind: number
  bigBlind: number
  isBreak: boolean
  ante: number
  isDarkTheme: boolean
}

/** Tells the hall of a new level, over everything else and for four seconds. */
export function ExternalTimerLevelTransition(props: LevelTransitionProps) {
  const { level, smallBlind, bigBlind, isBreak, ante, isDarkTheme } = props
  // Level 1 takes index 0, level 5 index 4, and level 6 starts over at 0. For a whole level number
  // the remainder stays inside the list, even when negative, because at() counts back from the
  // end: level 0 gives -1, the last variant. That is why the cast holds.
  const { name, delay, pieces } = LEVEL_TRANSITIONS.at((level - 1) % LEVEL_TRANSITIONS.length) as Variant
  // Worked out for a break too, since the overlay's length property is set from it either way,
  // though the caption then shows the cup and leaves out blinds and ante.
  const blinds = blindsText({ small_blind: smallBlind, big_blind: bigBlind })
  return (
    <div
      className={classes.overlay}
      data-variant={name}
      data-theme={isDarkTheme ? 'dark' : 'light'}
      style={{ '--delay': `${delay}s`, '--length': blinds.length } as CSSProperties}
      role="status"
    >
      <div className={classes.motif} aria-hidden>
        {Array.from({ length: pieces }, (_, index) => (
          <i key={index} style={{ '--index': index } as CSSProperties} />
        ))}
      </div>
      <div className={classes.caption}>
        <p className={classes.level}>{isBreak ? 'Перерыв' : `Уровень ${level}`}</p>
        <hr className={classes.rule} />
        {isBreak ? (
          <Coffee className={classes.coffee} size="14rem" strokeWidth={1.5} aria-hidden />
        ) : (
          <p className={`display ${classes.blinds}`}>{blinds}</p>
        )}
        {!isBreak && ante > 0 && <p className={classes.ante}>Ante {formatNumber(ante)}</p>}
      </div>
    </div>
  )
}

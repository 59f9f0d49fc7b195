/*
 * Covers the screen with the caption of a new level, in one of five styles taken in turn by the
 * level's number. The table gives the style's name, delay and shapes; they reach the stylesheet as
 * classes, data attributes and custom properties, and the movement happens there. The component
 * holds no timer, so how long it stays mounted is up to its parent.
 */
import { Coffee } from 'lucide-react'
import type { CSSProperties } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { blindsText } from '../../levels.ts'
import classes from './ExternalTimerLevelTransition.module.css'

interface Variant {
  /**
   * Written to data-variant, so a new name needs its rules in the stylesheet too.
   */
  name: 'FadeThroughBlack' | 'VerticalReveal' | 'RadialPulse' | 'LightWipe' | 'ZoomThrough'
  /** Seconds until its caption appears. */
  delay: number
  /** How the caption moves; it fades in and out otherwise. */
  caption?: 'rising' | 'zooming'
  /** What is drawn behind the caption. */
  motif: string[]
}

/** Each new level takes the next one. */
const LEVEL_TRANSITIONS: Variant[] = [
  { name: 'FadeThroughBlack', delay: 0.4, motif: ['glow'] },
  { name: 'VerticalReveal', delay: 0.5, motif: ['band', 'horizon'], caption: 'rising' },
  { name: 'RadialPulse', delay: 0.4, motif: ['wave', 'widerWave', 'spark'] },
  { name: 'LightWipe', delay: 0.6, motif: ['beam', 'edge'] },
  { name: 'ZoomThrough', delay: 0.35, motif: ['rays', 'crossingRays'], caption: 'zooming' },
]

/**
 * The blinds come as plain numbers and are put back below into the shape that blindsText takes.
 */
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
  // Levels count from 1: level 1 takes index 0, level 5 index 4, and level 6 starts again at 0.
  // For a whole number the remainder stays between -4 and 4, which at() finds among five variants,
  // so the cast hides no undefined.
  const { name, delay, motif, caption } = LEVEL_TRANSITIONS.at(
    (level - 1) % LEVEL_TRANSITIONS.length,
  ) as Variant
  // Built during a break as well, since its length goes to --length in either case; the caption
  // then shows the cup instead.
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
        {motif.map((piece) => (
          <i key={piece} className={classes[piece]} />
        ))}
      </div>
      <div className={`${classes.caption} ${caption ? classes[caption] : ''}`}>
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

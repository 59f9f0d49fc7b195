import { useEffect, useState } from 'react'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { blindsText } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import classes from './LevelChangeBanner.module.css'

interface LevelChangeBannerProps {
  level: number
  smallBlind: number
  bigBlind: number
  isBreak: boolean
  /** A message says the same. */
  isSaid: boolean
}

const SHOWN_MS = 2400

/** Covers what it lies on for a moment, so that nobody in the room misses the new blinds. */
export function LevelChangeBanner({ level, smallBlind, bigBlind, isBreak, isSaid }: LevelChangeBannerProps) {
  const [isShown, setIsShown] = useState(true)
  useEffect(() => {
    const end = setTimeout(() => setIsShown(false), SHOWN_MS)
    return () => clearTimeout(end)
  }, [])
  if (!isShown) return null
  return (
    <div className={classes.banner} role="status" aria-hidden={isSaid}>
      <div className={classes.view}>
        <span className={classes.circle} />
        <div className={classes.content}>
          <span className={classes.caption}>{isBreak ? 'Перерыв' : `Уровень ${level}`}</span>
          <span className={classes.line} />
          <span className={classes.blinds}>
            {isBreak ? '☕' : blindsText({ small_blind: smallBlind, big_blind: bigBlind }, ' / ')}
          </span>
        </div>
      </div>
    </div>
  )
}

/** Shows the banner for every change of level but not for the level that the screen opens with. */
export function LevelChanges({ clock }: { clock: RunningClock }) {
  const { number, blinds, isBreak } = useLevel(clock)
  const changedAt = useClock(clock, ({ leftLevels }) => leftLevels[0]?.at)
  const isController = useClock(clock, ({ control }) => control.isController)
  const [openedAt] = useState(changedAt)
  if (changedAt === openedAt) return null
  return (
    <LevelChangeBanner
      key={changedAt}
      level={number}
      smallBlind={blinds.small_blind}
      bigBlind={blinds.big_blind}
      isBreak={isBreak}
      isSaid={isController}
    />
  )
}

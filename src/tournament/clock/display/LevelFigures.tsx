/*
 * Shows the blinds being played, what follows them, and the time until the next break. The three
 * exported components read the level through `useLevel`, so they agree on its number and on
 * whether it is a break; the first two draw with the same `LevelFigure`. In a break the current
 * blinds and the countdown disappear and the next level takes the prominent style.
 */
import { formatNumber } from '@/ui/text/format.ts'
import { wholeMinutes } from '../../structures/levels/levels.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { blindsText, clockText, findNextBreak, projectBlinds } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import { FittedFigure } from './FittedFigure.tsx'
import classes from './LevelFigures.module.css'

interface ClockProps {
  clock: RunningClock
}

interface FigureProps {
  title: string
  figure: string
  /** In letters, which the figures' font lacks. */
  unit?: string
  /**
   * Left out or 0, no ante line is drawn; past the end of the structure there is no next level to
   * take one from.
   */
  ante?: number
}

/**
 * The content is more than plain text when a unit follows, so the length is passed by hand: "15"
 * with "мин" counts as 2 + 3 = 5.
 */
const LevelFigure = ({ title, figure, unit, ante = 0 }: FigureProps) => (
  <div className={classes.figure}>
    <h2>{title}</h2>
    <FittedFigure length={figure.length + (unit?.length ?? 0)}>
      {figure}
      {unit && <small className={classes.unit}> {unit}</small>}
    </FittedFigure>
    {ante > 0 && <span className={classes.ante}>ANTE {formatNumber(ante)}</span>}
  </div>
)

/** In a break there are none, and the next ones take their place. */
export function CurrentBlinds({ clock }: ClockProps) {
  const { number, blinds, ante, isBreak } = useLevel(clock)
  if (isBreak) return null
  return (
    <div key={number} className={classes.current}>
      <LevelFigure title="Текущие блайнды" figure={blindsText(blinds)} ante={ante} />
    </div>
  )
}

/** Past the end of the structure the blinds are taken to grow by half. */
export function NextLevel({ clock }: ClockProps) {
  // Until the structure is read, a missing `next` doesn't mean the last level, so a dash stands
  // there instead of projected blinds.
  const { number, blinds, next, isBreak, isStructureRead } = useLevel(clock)
  return (
    <div key={number} className={isBreak ? classes.current : classes.next}>
      {next?.is_break ? (
        <LevelFigure title="Далее: Перерыв" figure={String(wholeMinutes(next.duration ?? 0))} unit="мин" />
      ) : (
        <LevelFigure
          title="Следующий уровень"
          figure={isStructureRead ? blindsText(next ?? projectBlinds(blinds, 1.5)) : '—'}
          ante={next?.ante}
        />
      )}
    </div>
  )
}

export function NextBreak({ clock }: ClockProps) {
  const { levels, number, isBreak } = useLevel(clock)
  const seconds = useClock(clock, (state) => state.currentTime)
  const next = findNextBreak(levels, number, seconds)
  // No line without a coming break, nor when 0 seconds remain until it.
  if (isBreak || !next?.seconds) return null
  return (
    <p className={classes.break}>
      До перерыва <strong className="figures">{clockText(next.seconds)}</strong>
      <small>{next.levelsUntilBreak} уровн.</small>
    </p>
  )
}

/*
 * Draws the blinds being played, what comes next and the countdown to the next break, all from one
 * running clock. `useLevel` supplies the level, its successor and the structure, while the break
 * countdown also follows `currentTime`. The blinds go through `LevelFigure`, which fits the text
 * to its place.
 */
import { formatNumber } from '@/ui/format.ts'
import { wholeMinutes } from '../structures/levels.ts'
import { FittedFigure } from './FittedFigure.tsx'
import classes from './LevelFigures.module.css'
import { blindsText, clockText, findNextBreak, projectBlinds } from './levels.ts'
import type { RunningClock } from './tournament-clock.ts'
import { useClock } from './use-clock.ts'
import { useLevel } from './use-level.ts'

interface ClockProps {
  clock: RunningClock
}

interface FigureProps {
  title: string
  figure: string
  ante?: number
}

/**
 * An ante of 0, or none given, leaves its line out.
 */
const LevelFigure = ({ title, figure, ante = 0 }: FigureProps) => (
  <div className={classes.figure}>
    <h2>{title}</h2>
    <FittedFigure>{figure}</FittedFigure>
    {ante > 0 && <span className={classes.ante}>ANTE {formatNumber(ante)}</span>}
  </div>
)

/**
 * A new `number` as key makes React build the block afresh at each level. `data-break` is
 * undefined outside a break because React would write false out as "false", and the attribute
 * would still be there.
 */
export function CurrentBlinds({ clock }: ClockProps) {
  const { number, blinds, ante, isBreak } = useLevel(clock)
  return (
    <div key={number} className={classes.current} data-break={isBreak || undefined}>
      <LevelFigure
        title="Текущие блайнды"
        figure={isBreak ? '—' : blindsText(blinds)}
        ante={isBreak ? 0 : ante}
      />
    </div>
  )
}

/** Past the end of the structure the blinds are taken to grow by half. */
export function NextLevel({ clock }: ClockProps) {
  // Until the structure has been read, a missing `next` doesn't mean that the levels have run out,
  // so a dash stands in place of projected blinds.
  const { number, blinds, next, isStructureRead } = useLevel(clock)
  return (
    <div key={number} className={classes.next}>
      {next?.is_break ? (
        <LevelFigure title="Далее: Перерыв" figure={`${wholeMinutes(next.duration ?? 0)} мин`} />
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

/**
 * Nothing is drawn during a break, without a coming one, or when 0 seconds remain until it.
 */
export function NextBreak({ clock }: ClockProps) {
  const { levels, number, isBreak } = useLevel(clock)
  const seconds = useClock(clock, (state) => state.currentTime)
  const next = findNextBreak(levels, number, seconds)
  if (isBreak || !next?.seconds) return null
  return (
    <p className={classes.break}>
      До перерыва <strong className="figures">{clockText(next.seconds)}</strong>
      <small>{next.levelsUntilBreak} уровн.</small>
    </p>
  )
}

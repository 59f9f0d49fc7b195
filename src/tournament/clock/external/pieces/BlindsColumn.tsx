/*
 * Draws the blinds in one of two layouts, chosen by whether the current level is a break. In play
 * it shows the current blinds, what follows them and the way to the next break; in a break, the
 * time left and the blinds after it. The pieces read the timer for themselves, and the figures
 * that run with the time sit in small components of their own.
 */
import { Coffee } from 'lucide-react'
import { formatNumber } from '@/ui/text/format.ts'
import { wholeMinutes } from '../../../structures/levels/levels.ts'
import { blindsText, clockText, findNextBreak, projectBlinds } from '../../levels.ts'
import { useClock } from '../../use-clock.ts'
import { useLevel } from '../../use-level.ts'
import type { ExternalTimer } from '../external-timer.ts'
import classes from './BlindsColumn.module.css'
import { DisplayCard, Figure } from './DisplayCard.tsx'
import { RollingNumber } from './RollingNumber.tsx'

interface TimerProps {
  timer: ExternalTimer
}

/** What is played for now, and what comes next. */
export function BlindsColumn({ timer }: TimerProps) {
  const { isBreak, next } = useLevel(timer)
  if (isBreak) {
    return (
      <div className={classes.column}>
        <DisplayCard title="Перерыв" aside={<Coffee className={classes.rocking} size="2.5rem" aria-hidden />}>
          <BreakTime timer={timer} />
          <p className={classes.note}>до возобновления игры</p>
        </DisplayCard>
        {next && !next.is_break && <NextBlinds title="Следующие блайнды" timer={timer} />}
      </div>
    )
  }
  return (
    <div className={classes.column}>
      <CurrentBlinds timer={timer} />
      {next?.is_break ? (
        <DisplayCard title="Далее — Перерыв" aside={<Coffee size="2rem" aria-hidden />}>
          <Figure size="second" tone="live" length={6}>
            {wholeMinutes(next.duration ?? 0)} <small>мин</small>
          </Figure>
        </DisplayCard>
      ) : (
        <NextBlinds title="Следующий уровень" timer={timer} />
      )}
      <NextBreak timer={timer} />
    </div>
  )
}

function CurrentBlinds({ timer }: TimerProps) {
  const { blinds, ante } = useLevel(timer)
  // The children are elements and not a string, so the length is measured on the same blinds
  // written as text.
  return (
    <DisplayCard title="Текущие блайнды">
      <Figure size="main" length={blindsText(blinds).length}>
        <RollingNumber value={blinds.small_blind} />/<RollingNumber value={blinds.big_blind} />
      </Figure>
      {ante > 0 && (
        <p className={classes.ante}>
          ANTE{' '}
          <b className="display">
            <RollingNumber value={ante} />
          </b>
        </p>
      )}
    </DisplayCard>
  )
}

function NextBlinds({ title, timer }: TimerProps & { title: string }) {
  const { blinds, next, isStructureRead } = useLevel(timer)
  // With the structure read but no next level, the blinds are projected from the current ones by
  // 1.5. Until it is read a dash stands there, so that a level not loaded yet is not mistaken for
  // the end of the structure.
  const text = isStructureRead ? blindsText(next ?? projectBlinds(blinds, 1.5)) : '—'
  // A missing level and an ante of 0 both give an empty text, which adds nothing to the length
  // below.
  const ante = next?.ante ? `+${formatNumber(next.ante)}` : ''
  return (
    <DisplayCard title={title}>
      <Figure size="second" length={text.length + ante.length}>
        {text} <small>{ante}</small>
      </Figure>
    </DisplayCard>
  )
}

function BreakTime({ timer }: TimerProps) {
  const text = useClock(timer, ({ currentTime }) => clockText(currentTime))
  return (
    <Figure size="main" tone="live">
      {text}
    </Figure>
  )
}

function NextBreak({ timer }: TimerProps) {
  const { levels, number } = useLevel(timer)
  // Rounding inside the selector makes the value change by whole minutes: 890 seconds give 15, 869
  // give 14. Without a break ahead it is 0, which the return below keeps off the screen.
  const minutes = useClock(timer, ({ currentTime }) =>
    Math.round((findNextBreak(levels, number, currentTime)?.seconds ?? 0) / 60),
  )
  // Asked a second time with a time of 0, because only the number of levels is taken from this
  // result; the minutes come from the selector above.
  const nextBreak = findNextBreak(levels, number, 0)
  if (!nextBreak) return null
  return (
    <p className={classes.untilBreak}>
      До перерыва
      <b>{nextBreak.levelsUntilBreak} ур.</b>
      <b>≈ {minutes} мин</b>
    </p>
  )
}

/*
 * Renders the blinds side of the hall screen from two sources: the level already worked out in
 * shown, and the running timer for what changes by the second. A break and a playing level get
 * separate layouts, chosen once at the top. Only the parts that count down subscribe to the timer
 * through useClock; the rest follows from the props.
 */
import { Coffee } from 'lucide-react'
import { formatNumber } from '@/ui/format.ts'
import { wholeMinutes } from '../../structures/levels.ts'
import type { BlindLevel } from '../clock.ts'
import { blindsText, clockText, findNextBreak } from '../levels.ts'
import { useClock } from '../use-clock.ts'
import classes from './BlindsColumn.module.css'
import { Card, Figure } from './Card.tsx'
import type { ExternalTimer } from './external-timer.ts'
import { RollingNumber } from './RollingNumber.tsx'
import type { ShownLevel } from './use-shown-level.ts'

interface BlindsColumnProps {
  timer: ExternalTimer
  levels: readonly BlindLevel[]
  shown: ShownLevel
}

/** What is played for now, and what comes next. */
export function BlindsColumn({ timer, levels, shown }: BlindsColumnProps) {
  const { isBreak, blinds, ante, next } = shown
  // During a break the coming blinds appear only if a playing level follows; with no next level,
  // or a second break in a row, the countdown stands alone.
  if (isBreak) {
    return (
      <div className={classes.column}>
        <Card title="Перерыв" aside={<Coffee className={classes.rocking} size="2.5rem" aria-hidden />}>
          <BreakTime timer={timer} />
          <p className={classes.note}>до возобновления игры</p>
        </Card>
        {next && !next.is_break && <NextBlinds title="Следующие блайнды" shown={shown} />}
      </div>
    )
  }
  return (
    <div className={classes.column}>
      <Card title="Текущие блайнды">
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
      </Card>
      {next?.is_break ? (
        <Card title="Далее — Перерыв" aside={<Coffee size="2rem" aria-hidden />}>
          <Figure size="second" length={7} tone="live">
            {wholeMinutes(next.duration ?? 0)} <small>мин</small>
          </Figure>
        </Card>
      ) : (
        <NextBlinds title="Следующий уровень" shown={shown} />
      )}
      <NextBreak timer={timer} levels={levels} current={shown.number} />
    </div>
  )
}

/**
 * A missing or zero ante becomes an empty string, so it neither shows nor adds to the length that
 * sizes the figure.
 */
function NextBlinds({ title, shown: { next, nextBlinds } }: { title: string; shown: ShownLevel }) {
  const ante = next?.ante ? `+${formatNumber(next.ante)}` : ''
  const text = blindsText(nextBlinds)
  return (
    <Card title={title}>
      <Figure size="second" length={text.length + ante.length}>
        {text} <small>{ante}</small>
      </Figure>
    </Card>
  )
}

function BreakTime({ timer }: { timer: ExternalTimer }) {
  const text = useClock(timer, ({ currentTime }) => clockText(currentTime))
  return (
    <Figure size="main" length={text.length} tone="live">
      {text}
    </Figure>
  )
}

/**
 * The hook has to run before the early return, since React needs the same hooks on every render.
 * Without a break ahead it yields 0, which is never shown. Seconds are rounded to the nearest
 * minute: 1530 s is 25.5 and shows as 26.
 */
function NextBreak({ timer, levels, current }: Omit<BlindsColumnProps, 'shown'> & { current: number }) {
  const minutes = useClock(timer, ({ currentTime }) =>
    Math.round((findNextBreak(levels, current, currentTime, 0)?.seconds ?? 0) / 60),
  )
  // The time left is passed as 0 because only the existence of the break and its distance in
  // levels are read from this result; the minutes come from the call above.
  const nextBreak = findNextBreak(levels, current, 0, 0)
  if (!nextBreak) return null
  return (
    <p className={classes.untilBreak}>
      До перерыва
      <b>{nextBreak.levelsAway} ур.</b>
      <b>≈ {minutes} мин</b>
    </p>
  )
}

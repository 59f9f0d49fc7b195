/*
 * Lays the countdown, the level's number and its blinds over the drawn ring, and says why the
 * clock stands when it does. What changes with the level is read here through useLevel; the
 * running time is left to RingDrawing and Countdown, which read it for themselves.
 */
import type { CSSProperties } from 'react'
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import type { Tournament } from '../../../record/queries.ts'
import { isLive } from '../../../record/statuses.ts'
import { isRunning } from '../../clock.ts'
import { blindsText, clockText, standingText } from '../../levels.ts'
import { useClock } from '../../use-clock.ts'
import { useLevel } from '../../use-level.ts'
import { CriticalParticles } from '../decor/CriticalParticles.tsx'
import type { ExternalTimer } from '../external-timer.ts'
import { RingDrawing } from './RingDrawing.tsx'
import classes from './TimerRing.module.css'

interface TimerRingProps {
  timer: ExternalTimer
  tournament: Tournament
  isDarkTheme: boolean
}

/** The time left in the level, and round it how much of the level that is. */
export function TimerRing({ timer, tournament, isDarkTheme }: TimerRingProps) {
  const { isBreak, number, blinds, ante, length } = useLevel(timer)
  const blindsShown = blindsText(blinds)
  // The leading space is part of the text and counts in --length: blinds of 7 characters with "
  // +50" make 11.
  const anteShown = ante > 0 ? ` +${formatNumber(ante)}` : ''
  // The selector gives a boolean, so its value changes when the clock starts or stops and not with
  // the seconds.
  const isStanding = useClock(timer, ({ shown }) => !isRunning(shown))
  return (
    <div className={classes.ring}>
      <RingDrawing timer={timer} length={length} isDarkTheme={isDarkTheme} />
      {isDarkTheme && !isBreak && <CriticalParticles timer={timer} />}
      <div className={classes.face}>
        <p className={classes.level}>{isBreak ? 'ПЕРЕРЫВ' : `УРОВЕНЬ ${number}`}</p>
        <Countdown timer={timer} />
        {!isBreak && (
          <p
            className={`display ${classes.blinds}`}
            style={{ '--length': blindsShown.length + anteShown.length } as CSSProperties}
          >
            {blindsShown}
            <small>{anteShown}</small>
          </p>
        )}
        {isStanding && <p className={classes.standing}>{whyStanding(tournament)}</p>}
      </div>
    </div>
  )
}

/**
 * Reads the time apart from the ring's other texts. The length of the text goes along as
 * data-length, so the stylesheet can tell a longer time from a shorter one.
 */
function Countdown({ timer }: { timer: ExternalTimer }) {
  const text = useClock(timer, ({ currentTime }) => clockText(currentTime))
  return (
    <p className={`display ${classes.time}`} data-length={text.length} role="timer">
      {text}
    </p>
  )
}

/**
 * A live tournament gets the text for its status; with any other status the line gives the start
 * time.
 */
const whyStanding = ({ status, start_time }: Tournament) =>
  isLive(status) ? standingText(status) : `Начало в ${formatTime(start_time)}`

/*
 * Draws the time left, the blinds, what comes next and a bar for the share of the level that
 * remains. useFollowedClock supplies the state of the clock, and the present and the coming level
 * are looked up in the given list by it.
 */
import { type ClockLevel, fullLength, isRunning } from '@/tournament/clock/clock.ts'
import { blindsText, clockText, findComing, findLevel, percentLeft } from '@/tournament/clock/levels.ts'
import { useFollowedClock } from '@/tournament/clock/use-followed-clock.ts'
import type { Tournament } from '@/tournament/record/queries.ts'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './LobbyClock.module.css'

/**
 * In seconds. The smaller limit is tested first: 30 left gives 'now', 31 to 60 give 'soon', and
 * more sets no attribute.
 */
const SOON_S = 60
const LAST_S = 30

const describeLevel = (level: ClockLevel) => (level.is_break ? '☕' : blindsText(level))

interface LobbyClockProps {
  tournament: Tournament
  levels: readonly ClockLevel[]
}

/** The hall's clock with its blinds. Of the lobby only this is drawn each second. */
export function LobbyClock({ tournament, levels }: LobbyClockProps) {
  const clock = useFollowedClock(tournament)
  const { left } = clock
  // Can be missing, as while the list is still empty; just the ante depends on it.
  const current = findLevel(levels, clock.current_level)
  const next = findComing(levels, clock)
  // Taken from the clock and not from the list, so the blinds can show before the levels are
  // loaded.
  const { current_small_blind: small_blind, current_big_blind: big_blind } = clock
  // A plain false would be written out as data-standing="false", which a selector for the bare
  // attribute still matches; undefined leaves it out.
  return (
    <section
      className={classes.clock}
      data-ends={left <= LAST_S ? 'now' : left <= SOON_S ? 'soon' : undefined}
      data-standing={!isRunning(clock) || undefined}
    >
      <div className={classes.time} role="timer">
        {clockText(left)}
      </div>
      <div className={classes.blinds}>
        <strong>
          {clock.isBreak
            ? '☕ Перерыв'
            : blindsText({ small_blind: small_blind ?? 0, big_blind: big_blind ?? 0 })}
          {!clock.isBreak && Boolean(current?.ante) && <small> ({formatNumber(current?.ante)})</small>}
        </strong>
        {next && <span>→ {describeLevel(next)}</span>}
      </div>
      <div className={classes.bar} aria-hidden>
        <div style={{ width: `${percentLeft(fullLength(clock), left)}%` }} />
      </div>
      {!isRunning(clock) && tournament.status !== 'paused' && <p className={classes.standing}>Часы стоят</p>}
    </section>
  )
}

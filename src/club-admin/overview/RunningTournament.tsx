/*
 * Shows one tournament as a card with a countdown ring, its level and its counts. useFollowedClock
 * turns the record into a clock, and the time text, the ring's share and the tone are all derived
 * from what that clock has left. The name calls onOpen, while the TV button opens the timer for
 * the hall in a new tab.
 */
import { ActionIcon, RingProgress } from '@mantine/core'
import { ChevronRight, Monitor } from 'lucide-react'
import { fullLength, isRunning } from '@/tournament/clock/clock.ts'
import { clockText, levelText, standingText } from '@/tournament/clock/levels.ts'
import { useFollowedClock } from '@/tournament/clock/use-followed-clock.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { OpenTournament } from './queries.ts'
import classes from './RunningTournament.module.css'

const LAST_SECONDS = 60
const SOON_SECONDS = 300

/** A tournament that is being played, with its clock; a press leads to its director's screen. */
export function RunningTournament({
  tournament,
  onOpen,
}: {
  tournament: OpenTournament
  onOpen: () => void
}) {
  const { id, name, counts } = tournament
  // The clock tells whether time is running; the record's status only supplies the word shown
  // while it stands still.
  const clock = useFollowedClock(tournament)
  const { left } = clock
  // The shorter bound has to be tested first, since 45 seconds lies below both. Both are
  // inclusive: 60 is danger, 61 to 300 is warning, and above 300 it is live.
  const tone = left <= LAST_SECONDS ? 'danger' : left <= SOON_SECONDS ? 'warning' : 'live'
  // The cap keeps the ring at full when more time is left than the full length: 450 of 600 seconds
  // gives 75 percent, 700 of 600 gives 100.
  const share = Math.min(1, left / fullLength(clock))
  return (
    <article className={classes.card}>
      <RingProgress
        size={64}
        thickness={4}
        roundCaps
        sections={[{ value: share * 100, color: tone }]}
        label={
          <span className={classes.time} data-tone={tone} role="timer">
            {clockText(left)}
          </span>
        }
      />
      <div className={classes.about}>
        <strong>
          <LiveDot />
          <PressArea onClick={onOpen}>{name}</PressArea>
        </strong>
        <span>
          {levelText(clock, 'Ур.')}
          {!isRunning(clock) && ` · ${standingText(tournament.status).toLowerCase()}`}
          {counts.reentries > 0 && ` · Re: ${counts.reentries}`}
        </span>
      </div>
      <dl className={classes.figures}>
        <div>
          <dt>Игр.</dt>
          <dd>{counts.playing}</dd>
        </div>
        <div className={classes.pool}>
          <dt>RPS</dt>
          <dd>{formatNumber(counts.rps_pool)}</dd>
        </div>
      </dl>
      <ActionIcon
        component="a"
        href={`/external-timer?tournamentId=${id}`}
        target="_blank"
        aria-label="Таймер для зала на ТВ"
      >
        <span className={classes.hall}>
          <Monitor size={20} /> ТВ
        </span>
      </ActionIcon>
      <ChevronRight className={classes.more} size={18} aria-hidden />
    </article>
  )
}

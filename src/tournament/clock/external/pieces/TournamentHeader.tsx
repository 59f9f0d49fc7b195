/*
 * Draws the line at the top of the screen: name, state, levels played, times and two buttons. The
 * theme belongs to the parent and its change goes back up through onThemeChange, while the scale
 * comes from useScale. Times has a component of its own because it follows the clock of the day by
 * the second, which the rest of the header does not need.
 */
import { Tooltip, UnstyledButton } from '@mantine/core'
import { Clock, Moon, Sun, Users } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatTime, PLAYERS, plural } from '@/ui/text/format.ts'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import type { Tournament } from '../../../record/queries.ts'
import { isOver } from '../../../record/statuses.ts'
import { playTimeText } from '../appearance.ts'
import type { Counts } from '../use-external-timer-data.ts'
import { useScale } from '../use-scale.ts'
import { LevelProgressBar } from './LevelProgressBar.tsx'
import classes from './TournamentHeader.module.css'

interface TournamentHeaderProps {
  tournament: Tournament
  /**
   * May be undefined, and the two looks of Times treat that differently: the scoreboard keeps its
   * cells, the plain line leaves the players out.
   */
  counts: Counts | undefined
  played: { played: number; total: number }
  /** «LIVE», or how else the tournament stands. */
  state: string
  isDarkTheme: boolean
  /**
   * The button names the theme it leads to and not the present one: the dark screen offers the
   * sun.
   */
  onThemeChange: () => void
}

export function TournamentHeader(props: TournamentHeaderProps) {
  // The state is compared as text: anything but exactly "LIVE" loses the dot and sets
  // data-standing.
  const { tournament, counts, played, state, isDarkTheme, onThemeChange } = props
  const scale = useScale()
  return (
    <header className={classes.header}>
      <img className={classes.logo} src={BRAND_LOGO} alt="" />
      <h1 className={classes.name}>{tournament.name}</h1>
      <span className={classes.live} data-standing={state !== 'LIVE' || undefined}>
        {state === 'LIVE' && <LiveDot />} {state}
      </span>
      <LevelProgressBar current={played.played} total={played.total} />
      <Times tournament={tournament} counts={counts} isDarkTheme={isDarkTheme} />
      <Tooltip label={`Масштаб: ${scale.label}`}>
        <UnstyledButton className={classes.control} onClick={scale.change}>
          {scale.label}
        </UnstyledButton>
      </Tooltip>
      <Tooltip label={isDarkTheme ? 'Светлая тема' : 'Тёмная тема'}>
        <UnstyledButton
          className={classes.control}
          aria-label={isDarkTheme ? 'Светлая тема' : 'Тёмная тема'}
          onClick={onThemeChange}
        >
          {isDarkTheme ? <Sun size="1.4rem" /> : <Moon size="1.4rem" />}
        </UnstyledButton>
      </Tooltip>
    </header>
  )
}

/** Who is in, how long it has been going on, and what time it is: plain on the dark screen, a scoreboard on the pitch. */
function Times({
  tournament,
  counts,
  isDarkTheme,
}: Omit<TournamentHeaderProps, 'played' | 'state' | 'onThemeChange'>) {
  // Both the time of day and the playing time of an unfinished tournament move on with this value.
  const now = useNow('second')
  const { started_at, finished_at } = tournament
  // A tournament with an end is measured up to it, so its playing time stops growing. One begun at
  // 18:00 and still going at 20:30 gives two and a half hours, passed on in milliseconds.
  const until = finished_at ? Date.parse(finished_at) : now
  const hasEnded = isOver(tournament.status)
  // Once the tournament is over the number comes from eliminated, as in EndFace, and the
  // scoreboard's label changes with it.
  const players = hasEnded ? counts?.eliminated : counts?.activePlayers
  // Without a start this stays falsy: the scoreboard then writes "0ч 00м", and the plain line
  // drops the entry.
  const playTime = started_at && playTimeText(until - Date.parse(started_at))

  if (!isDarkTheme) {
    return (
      <div className={classes.scoreboard}>
        <div>
          {hasEnded ? 'ИГРАЛИ' : 'В ИГРЕ'} <b className="display">{players}</b>
        </div>
        <div>
          {playTime || '0ч 00м'} <b className="display">{formatTime(now)}</b>
        </div>
        <div>
          <b className="display">{counts?.totalReentries}</b> РЕ-ЭНТРИ
        </div>
      </div>
    )
  }
  // The players are tested against undefined and not for truth, so a count of 0 is still shown.
  return (
    <div className={classes.times}>
      {players !== undefined && (
        <span>
          <Users size="1.5rem" aria-hidden />
          <b>{players}</b> {plural(players, PLAYERS)}
        </span>
      )}
      {playTime && (
        <span>
          <Clock size="1.4rem" aria-hidden />
          {playTime}
        </span>
      )}
      <b className="display">{formatTime(now)}</b>
    </div>
  )
}

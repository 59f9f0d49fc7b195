import { Tooltip, UnstyledButton } from '@mantine/core'
import { Clock, Moon, Sun, Users } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { formatTime, PLAYERS, plural } from '@/ui/text/format.ts'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import type { Tournament } from '../../../record/queries.ts'
import { isLive, TOURNAMENT_STATUS_LABELS } from '../../../record/statuses.ts'
import { playTimeText } from '../appearance.ts'
import type { Counts } from '../use-external-timer-data.ts'
import { useScale } from '../use-scale.ts'
import { LevelProgressBar } from './LevelProgressBar.tsx'
import classes from './TournamentHeader.module.css'

interface TournamentHeaderProps {
  tournament: Tournament
  counts: Counts | undefined
  played: { played: number; total: number }
  isStanding: boolean
  isDarkTheme: boolean
  onThemeChange: () => void
}

export function TournamentHeader(props: TournamentHeaderProps) {
  const { tournament, counts, played, isStanding, isDarkTheme, onThemeChange } = props
  const scale = useScale()
  return (
    <header className={classes.header}>
      <img className={classes.logo} src={BRAND_LOGO} alt="" />
      <h1 className={classes.name}>{tournament.name}</h1>
      <span className={classes.live} data-standing={isStanding || undefined}>
        {isStanding ? (
          standingText(tournament)
        ) : (
          <>
            <LiveDot /> LIVE
          </>
        )}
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

const standingText = ({ status }: Tournament) =>
  isLive(status) ? TOURNAMENT_STATUS_LABELS.paused : (TOURNAMENT_STATUS_LABELS[status] ?? status)

/** Who is in, how long it has been going on, and what time it is: plain on the dark screen, a scoreboard on the pitch. */
function Times({
  tournament,
  counts,
  isDarkTheme,
}: Omit<TournamentHeaderProps, 'played' | 'isStanding' | 'onThemeChange'>) {
  const now = useNow('second')
  const { started_at, finished_at } = tournament
  const until = finished_at ? Date.parse(finished_at) : now
  const playTime = started_at && playTimeText(until - Date.parse(started_at))

  if (!isDarkTheme) {
    return (
      <div className={classes.scoreboard}>
        <div>
          В ИГРЕ <b className="display">{counts?.activePlayers}</b>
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
  return (
    <div className={classes.times}>
      {counts && (
        <span>
          <Users size="1.5rem" aria-hidden />
          <b>{counts.activePlayers}</b> {plural(counts.activePlayers, PLAYERS)}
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

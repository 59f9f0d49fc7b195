import { Users } from 'lucide-react'
import { Link } from 'react-router'
import { useSite } from '@/core/site/site.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { PressArea } from '@/ui/surfaces/PressArea.tsx'
import { formatNumber, formatRubles, formatTime } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { entryFee, freePlaces } from '../../record/fields.ts'
import type { ListedTournament } from '../queries.ts'
import { nameDay } from '../start-time.ts'
import { EntryButton } from './EntryButton.tsx'
import classes from './TournamentLine.module.css'

interface TournamentLineProps {
  tournament: ListedTournament
  /** Opens the details. */
  onClick: () => void
}

/** When first, then what: the order in which a player decides. */
export function TournamentLine({ tournament, onClick }: TournamentLineProps) {
  const { t, i18n } = useTranslation()
  const { hasScreen } = useSite()
  const hasRoom = useScreen('tablet')
  const { id, name, status, max_players, counts } = tournament
  const isRunning = status === 'running'
  const isPaused = status === 'paused'
  const hasPlaces = freePlaces(tournament, counts.entries + counts.offered) > 0
  const start = new Date(tournament.start_time)
  const fee = entryFee(tournament)

  return (
    <li className={classes.row} data-live={isRunning || isPaused || undefined}>
      <div className={classes.when}>
        <span className="display">
          {isRunning || isPaused ? (tournament.current_level ?? 1) : formatTime(start)}
        </span>
        <small>{isRunning || isPaused ? t('start.level') : nameDay(start, i18n.language)}</small>
      </div>
      <div className={classes.what}>
        <h3>
          <PressArea onClick={onClick}>{name}</PressArea>
        </h3>
        <ul>
          <li title={t('start.entries')}>
            <Users size={15} aria-label={t('start.entries')} />
            {formatNumber(counts.entries)}
            {max_players ? ` / ${formatNumber(max_players)}` : ''}
          </li>
          {fee > 0 && <li title={t('start.entryFee')}>{formatRubles(fee)}</li>}
          {(isRunning || isPaused) && (
            <li className={isRunning ? classes.live : classes.paused}>
              {isRunning && <LiveDot />} {isRunning ? 'LIVE' : t('start.paused')}
              {hasScreen('/external-timer') && (
                <Link to={`/external-timer?tournamentId=${id}`}>{t('start.clock')}</Link>
              )}
            </li>
          )}
          {status === 'registration' && !hasRoom && (
            <li className={hasPlaces ? classes.open : classes.full}>
              {t(hasPlaces ? 'start.registrationOpen' : 'start.full')}
            </li>
          )}
        </ul>
      </div>
      {hasRoom && (
        <div className={classes.entry}>
          <EntryButton tournament={tournament} isQuiet />
        </div>
      )}
    </li>
  )
}

/*
 * Draws one tournament as a list item: the time on the left, then name, place and a row of facts.
 * A running tournament swaps its start for the current level and gains a live mark, with a link to
 * the clock where the site has that screen. One that takes entries says instead whether places are
 * left.
 */
import { Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useSite } from '@/core/site/site.ts'
import { entryFee, freePlaces } from '@/tournament/record/fields.ts'
import type { ListedTournament } from '@/tournament/schedule/tournaments-list.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { nameDay, nameTime } from './start-time.ts'
import classes from './TournamentLine.module.css'

interface TournamentRowProps {
  tournament: ListedTournament
  /** On a club's own page everybody knows whose tournament it is. */
  hidesClub?: boolean
}

/** When first, then what and where: the order in which a player decides. */
export function TournamentRow({ tournament, hidesClub }: TournamentRowProps) {
  const { t, i18n } = useTranslation()
  const { hasScreen } = useSite()
  const { id, name, status, club, max_players, _count } = tournament
  // Decides the left column, the live mark and the row's `data-running`, which is left out
  // altogether when false.
  const isRunning = status === 'running'
  // Matters only while the status is `registration`; in other states neither the open nor the full
  // label is drawn.
  const hasPlaces = freePlaces(tournament, _count.tournament_registrations) > 0
  const start = new Date(tournament.start_time)
  const fee = entryFee(tournament)
  // Missing parts fall out before joining, so no separator is left dangling: with the club hidden
  // only the address remains, and with neither the paragraph isn't drawn.
  const place = [!hidesClub && club?.name, club?.address].filter(Boolean).join(' · ')
  // Rounds to whole roubles and groups digits as the chosen language does. A fee of zero isn't
  // shown.
  const money = new Intl.NumberFormat(i18n.language, { maximumFractionDigits: 0 })

  return (
    <li className={classes.row} data-running={isRunning || undefined}>
      <div className={classes.when}>
        <span className="display">
          {isRunning ? (tournament.current_level ?? 1) : nameTime(start, i18n.language)}
        </span>
        <small>{isRunning ? t('start.level') : nameDay(start, i18n.language)}</small>
      </div>
      <div className={classes.what}>
        <div>
          <h3>{name}</h3>
          {place && <p>{place}</p>}
        </div>
        <ul>
          <li title={t('start.entries')}>
            <Users size={15} aria-label={t('start.entries')} />
            {_count.tournament_registrations}
            {max_players ? ` / ${max_players}` : ''}
          </li>
          {fee > 0 && <li title={t('start.entryFee')}>{money.format(fee)} ₽</li>}
          {isRunning && (
            <li className={classes.live}>
              <LiveDot /> LIVE
              {hasScreen('/external-timer') && (
                <Link to={`/external-timer?tournamentId=${id}`}>{t('start.clock')}</Link>
              )}
            </li>
          )}
          {status === 'registration' && (
            <li className={hasPlaces ? classes.open : classes.full}>
              {t(hasPlaces ? 'start.registrationOpen' : 'start.full')}
            </li>
          )}
        </ul>
      </div>
    </li>
  )
}

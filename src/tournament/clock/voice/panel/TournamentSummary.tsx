/*
 * Shows one tournament as a short list of terms and values. Name and status come straight from the
 * row passed in, while level, blinds, break and remaining time come from the followed clock.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import { TournamentStatusBadge } from '../../../record/TournamentStatusBadge.tsx'
import { useFollowedClock } from '../../use-followed-clock.ts'
import classes from './TournamentSummary.module.css'

/** The tournament that commands go to, as the others see it. */
export function TournamentSummary({ tournament }: { tournament: Tables<'tournaments'> }) {
  const { current_level, current_small_blind, current_big_blind, isBreak, left } =
    useFollowedClock(tournament)
  // Only a null or undefined level gives the dash, so level 0 would show as 0. The time is tested
  // for truth instead: 0 and a missing value both read as stopped. During a break the blinds are
  // not formatted at all.
  return (
    <dl className={classes.summary}>
      <div className={classes.name}>
        <dt>Активный турнир:</dt>
        <dd>{tournament.name}</dd>
      </div>
      <div>
        <dt>Статус:</dt>
        <dd>
          <TournamentStatusBadge status={tournament.status} />
        </dd>
      </div>
      <div>
        <dt>Уровень:</dt>
        <dd>{current_level ?? '—'}</dd>
      </div>
      <div>
        <dt>Блайнды:</dt>
        <dd>
          {isBreak ? 'Перерыв' : `${formatNumber(current_small_blind)}/${formatNumber(current_big_blind)}`}
        </dd>
      </div>
      <div>
        <dt>Таймер:</dt>
        <dd>{left ? formatDuration(left) : 'Остановлен'}</dd>
      </div>
    </dl>
  )
}

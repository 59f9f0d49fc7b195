import type { Tables } from '@/core/backend/database.types.ts'
import { formatDuration, formatNumber } from '@/ui/text/format.ts'
import { TournamentStatusBadge } from '../../../record/TournamentStatusBadge.tsx'
import { useAsPlayed, useFollowedClock } from '../../use-followed-clock.ts'
import classes from './TournamentSummary.module.css'

/** The tournament that commands go to, as the others see it. */
export function TournamentSummary({ tournament }: { tournament: Tables<'tournaments'> }) {
  const { name, status, current_level, current_small_blind, current_big_blind } = useAsPlayed(tournament)
  return (
    <dl className={classes.summary}>
      <div className={classes.name}>
        <dt>Активный турнир:</dt>
        <dd>{name}</dd>
      </div>
      <div>
        <dt>Статус:</dt>
        <dd>
          <TournamentStatusBadge status={status} />
        </dd>
      </div>
      <div>
        <dt>Уровень:</dt>
        <dd>{current_level ?? '—'}</dd>
      </div>
      <div>
        <dt>Блайнды:</dt>
        <dd>
          {current_big_blind === 0
            ? 'Перерыв'
            : `${formatNumber(current_small_blind)}/${formatNumber(current_big_blind)}`}
        </dd>
      </div>
      <div>
        <dt>Таймер:</dt>
        <dd>
          <TimeLeft tournament={tournament} />
        </dd>
      </div>
    </dl>
  )
}

function TimeLeft({ tournament }: { tournament: Tables<'tournaments'> }) {
  const { left } = useFollowedClock(tournament)
  return left ? formatDuration(left) : 'Остановлен'
}

import { Crown } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { resolvePlayerStatus, statusStatsOf } from '@/player/ranks/player-statuses.ts'
import { StatusBadge } from '@/player/ranks/StatusBadge.tsx'
import type { Standing } from '@/player/standing.ts'
import { CLUBS, formatNumber, formatSinceMonth, plural } from '@/ui/text/format.ts'
import classes from './PublicHead.module.css'

interface PublicHeadProps {
  player: Standing
  /** His place among all players. */
  rank: number | undefined
  clubs: number
}

export function PublicHead({ player, rank, clubs }: PublicHeadProps) {
  const stats = statusStatsOf(player)
  const { rank: status } = resolvePlayerStatus(stats, player.manual_rank)
  return (
    <header className={classes.head} data-colour={status.color}>
      <span className={classes.portrait}>
        <PlayerAvatar player={player} size={96} />
        <StatusBadge {...stats} className={classes.badge} />
      </span>
      <div className={classes.about}>
        <h1>
          {player.name} {rank && rank <= 3 && <Crown size={22} aria-label="В первой тройке рейтинга" />}
        </h1>
        <p className={classes.status}>
          {status.name} • {status.title}
        </p>
        <p className={classes.facts}>
          {rank && <span>#{formatNumber(rank)} в рейтинге</span>}
          {clubs > 0 && (
            <span>
              {clubs} {plural(clubs, CLUBS)}
            </span>
          )}
          <span>с {formatSinceMonth(player.created_at)}</span>
        </p>
      </div>
      <p className={classes.rating}>
        <b className="display">{formatNumber(player.elo_rating)}</b>
        <span>{player.ratingName}</span>
      </p>
    </header>
  )
}

/*
 * Draws the head of a player's page: portrait with status badge, name, status, facts and ratings.
 * It fetches nothing itself, so the form and the place may arrive later than the player, and the
 * head has to read well without them.
 */
import { Crown } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Player } from '@/player/own-player.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { RatingName } from '@/player/RatingName.tsx'
import { resolvePlayerStatus, statusStatsOf } from '@/player/ranks/player-statuses.ts'
import { StatusBadge } from '@/player/ranks/StatusBadge.tsx'
import { CLUBS, formatKnown, formatNumber, formatSinceMonth, plural } from '@/ui/text/format.ts'
import classes from './PublicHead.module.css'

interface PublicHeadProps {
  player: Player
  /** His Global RPS, once it is known. */
  form: number | null | undefined
  /** His place in the ranking by all that was earned, on pages that lead back to it. */
  rank?: number
  /**
   * With 0, which is also what a page may pass while it waits, the whole phrase is left out.
   */
  clubs: number
  /** Before their number: each by its colour. */
  clubDots?: ReactNode
}

export function PublicHead({ player, form, rank, clubs, clubDots }: PublicHeadProps) {
  const stats = statusStatsOf(player)
  // Renamed to status, because rank here already means his place in the ranking.
  const { rank: status } = resolvePlayerStatus(stats, player.manual_rank)
  // Without a rank both the crown and the place are missing; the crown goes to places 1 to 3. The
  // sum of what he earned stands beside the form when they differ: 1200 against 1500 shows both,
  // 1500 against 1500 shows one number. A form not yet known differs too, so the sum is there from
  // the start.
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
              {clubDots} {clubs} {plural(clubs, CLUBS)}
            </span>
          )}
          <span>с {formatSinceMonth(player.created_at)}</span>
        </p>
      </div>
      <p className={classes.rating}>
        <b className="display">{formatKnown(form)}</b>
        <RatingName rating="form" />
        {form !== player.elo_rating && (
          <small>
            <RatingName rating="earned">сумм:</RatingName> {formatNumber(player.elo_rating)}
          </small>
        )}
      </p>
    </header>
  )
}

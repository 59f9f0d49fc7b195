/*
 * Packs the same profile into short lines: the rating, the games, wins, win rate and days since
 * joining, and below them the rank badge with the way to the next rank. A page can replace the win
 * rate's label and the progress; otherwise both have defaults.
 */
import { Crown } from 'lucide-react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { RatingName } from '@/player/RatingName.tsx'
import { countGames } from '@/player/ranks/player-statuses.ts'
import { RankBadge } from '@/player/ranks/RankBadge.tsx'
import { WayToNextRank } from '@/player/ranks/WayToNextRank.tsx'
import { counted, formatNumber, VICTORIES } from '@/ui/text/format.ts'
import { getDaysInSystem } from '../history/form.ts'
import type { Profile } from '../use-profile.ts'
import classes from './ProfileHead.module.css'

interface HeadLinesProps {
  profile: Profile
  /**
   * Follows the number directly, without a space: a win rate of 55 reads as "55%" by default. A
   * longer label has to bring its own space.
   */
  winRateLabel?: string
  /** What the way to the next rank shows, in per cent. */
  progress?: number
}

/** The rating, what it was won with, and the way to the next rank. */
export function HeadLines({ profile, winRateLabel = '%', progress = profile.progress }: HeadLinesProps) {
  // The default for `progress` applies only when the prop is left out, so a passed 0 stays 0. The
  // value feeds both the text and the bar, which therefore agree. When `next` is missing, the text
  // says MAX and leaves the per cent out.
  const { player, stats, rank, isManual, next, winRate } = profile
  return (
    <>
      <div className={classes.figures}>
        <p className={classes.rating}>
          <b>{formatNumber(stats.rating)}</b> <RatingName rating={player.rating} />
        </p>
        <p className={classes.facts}>
          <span>{countGames(stats)}</span>
          <span>{counted(stats.wins, VICTORIES)}</span>
          <span>
            {winRate}
            {winRateLabel}
          </span>
          <span title="Дней в системе">{getDaysInSystem(player.created_at, new Date(backendNow()))}д</span>
        </p>
      </div>
      <div className={classes.rank}>
        <span>
          <RankBadge rank={rank} />
          {isManual && <Crown size={16} aria-label="Назначен вручную" />}
        </span>
        <span>{next ? `→ ${next.name} ${Math.round(progress)}%` : 'MAX ✦'}</span>
        <WayToNextRank rank={rank} next={next} progress={progress} />
      </div>
    </>
  )
}

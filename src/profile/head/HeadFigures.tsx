/*
 * Spells out a player's profile in full: rank and days since joining, then named figures, then the
 * way from the earned rank to the next. Everything comes ready from `profile`, apart from the
 * days, which are counted up to `backendNow()`.
 */
import { backendNow } from '@/core/backend/backend-time.ts'
import { RatingName } from '@/player/RatingName.tsx'
import { hasWonOnlyOnline } from '@/player/ranks/player-statuses.ts'
import { WayToNextRank } from '@/player/ranks/WayToNextRank.tsx'
import { RATINGS } from '@/player/ratings.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { getDaysInSystem } from '../history/form.ts'
import type { Profile } from '../use-profile.ts'
import classes from './ProfileHead.module.css'

/** The same as `HeadLines`, where there is room to name each figure. */
export function HeadFigures({ profile }: { profile: Profile }) {
  // `rank` and `earned` are separate: the status line and the bar use `rank`, while the left end
  // of the way is named after `earned`.
  const { player, stats, rank, earned, next, progress, winRate } = profile
  // Each label also serves as the React key, so the labels must differ from one another. The first
  // one changes its wording for a player who has won only online, but the number stays
  // `gamesPlayed` either way.
  const figures = [
    [hasWonOnlyOnline(stats) ? 'Живых игр' : 'Игр', formatNumber(stats.gamesPlayed)],
    ['Побед', formatNumber(stats.wins)],
    ['Win%', `${winRate}%`],
  ]
  // The text rounds the progress, so 66.6 reads as 67%, while the bar gets it unrounded. Without a
  // next rank the name at the right end stays empty.
  return (
    <>
      <p className={classes.status}>
        <b>
          {rank.icon} {rank.name}
        </b>{' '}
        · С нами {getDaysInSystem(player.created_at, new Date(backendNow()))} дн.
      </p>
      <dl className={classes.named}>
        <div>
          <dt>
            <RatingName rating={player.rating}>{RATINGS[player.rating].name}</RatingName>
          </dt>
          <dd>{formatNumber(stats.rating)}</dd>
        </div>
        {figures.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <div className={classes.rank}>
        <span>{earned.name}</span>
        <span>{Math.round(progress)}%</span>
        <span>{next?.name}</span>
        <WayToNextRank rank={rank} next={next} progress={progress} />
      </div>
    </>
  )
}

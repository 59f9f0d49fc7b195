import { WayToNextRank } from '@/player/ranks/WayToNextRank.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { Profile } from '../use-profile.ts'
import classes from './CurrentRank.module.css'

/** The player's rank in its colours, and how far the next one is. */
export const CurrentRank = ({ profile: { rank, stats, next, progress } }: { profile: Profile }) => (
  <article className={classes.rank} data-colour={rank.color} aria-label="Текущий ранг">
    <img src={rank.avatar} alt="" />
    <p>
      <small>Текущий ранг</small>
      <b>{rank.name}</b>
    </p>
    <strong>{formatNumber(stats.rating)} RPS</strong>
    <footer>
      <span>До следующего</span>
      <span>{Math.round(progress)}%</span>
      <WayToNextRank rank={rank} next={next} progress={progress} />
    </footer>
  </article>
)

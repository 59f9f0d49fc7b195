import { WayToNextRank } from '@/player/ranks/WayToNextRank.tsx'
import { formatRps } from '@/tournament/record/money.ts'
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
    <strong>{formatRps(stats.rating)}</strong>
    <footer>
      <span>До следующего</span>
      <span>{Math.round(progress)}%</span>
      <WayToNextRank rank={rank} next={next} progress={progress} />
    </footer>
  </article>
)

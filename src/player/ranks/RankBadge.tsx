import type { PlayerStatus } from './player-statuses.ts'
import classes from './RankBadge.module.css'

/** A player's rank with its picture, in its colours. */
export const RankBadge = ({ rank }: { rank: PlayerStatus }) => (
  <span className={classes.rank} data-colour={rank.color} title={rank.title}>
    <img src={rank.avatar} alt="" />
    {rank.name}
  </span>
)

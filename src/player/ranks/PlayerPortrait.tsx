import { PlayerAvatar } from '../PlayerAvatar.tsx'
import classes from './PlayerPortrait.module.css'
import type { PlayerStatus } from './player-statuses.ts'

interface PlayerPortraitProps {
  player: { id: string; name: string; avatar_url: string | null }
  rank: PlayerStatus
  size?: number
  /** Nothing beside it names the rank. */
  namesRank?: boolean
}

/** A player's picture in the colours of his rank, whose own picture sits at the corner. */
export const PlayerPortrait = ({ player, rank, size = 88, namesRank }: PlayerPortraitProps) => (
  <span className={classes.portrait} data-colour={rank.color}>
    <PlayerAvatar player={player} size={size} />
    <img
      src={rank.avatar}
      alt={namesRank ? rank.name : ''}
      title={rank.name}
      style={{ width: size * 0.38 }}
    />
  </span>
)

import { Crown } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { formatNumber } from '@/ui/format.ts'
import classes from './LeaderboardPodium.module.css'

interface PodiumPlayer {
  id: string
  name: string
  avatar_url: string | null
  elo_rating: number
  /** In per cent. */
  winRate: number
  rank: number
}

/** The first three; the winner stands in the middle. */
export const LeaderboardPodium = ({ first }: { first: PodiumPlayer[] }) => (
  <ol className={classes.podium} aria-label="Лучшие игроки">
    {first.map((player) => (
      <li key={player.id} data-place={player.rank}>
        <span className={classes.portrait}>
          {player.rank === 1 && <Crown size={26} aria-hidden />}
          <PlayerAvatar player={player} letter size={player.rank === 1 ? 72 : 54} />
          {player.rank > 1 && <b className={classes.place}>{player.rank}</b>}
        </span>
        <span className={classes.name}>{player.name}</span>
        <strong className="display">{formatNumber(player.elo_rating)}</strong>
        <small>{player.winRate}% побед</small>
      </li>
    ))}
  </ol>
)

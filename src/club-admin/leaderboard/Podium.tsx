import { Crown } from 'lucide-react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { formatNumber } from '@/ui/format.ts'
import classes from './Podium.module.css'
import type { ClubRatingRow } from './queries.ts'

/** The first three; the winner stands in the middle. */
export const Podium = ({ first }: { first: ClubRatingRow[] }) => (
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

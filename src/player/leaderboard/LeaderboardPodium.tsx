import { UnstyledButton } from '@mantine/core'
import { Crown, Medal } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import type { RankedPlayer } from '../ranked-player.ts'
import { PlayerPortrait } from '../ranks/PlayerPortrait.tsx'
import { resolvePlayerStatus, statusStatsOf } from '../ranks/player-statuses.ts'
import classes from './LeaderboardPodium.module.css'

/** The winner's first. Heights are those of the plinths, in pixels. */
const PODIUM_SLOTS = [
  { Mark: Crown, markSize: 28, height: 80 },
  { Mark: Medal, markSize: 20, height: 56 },
  { Mark: Medal, markSize: 20, height: 40 },
]

interface LeaderboardPodiumProps<Player extends RankedPlayer> {
  /** The best first; only three of them stand here, and nobody stands here alone. */
  topPlayers: readonly Player[]
  onPlayerClick?: (player: Player) => void
  /** What the ranking goes by, if not by the rating that his rank follows from. */
  figure?: (player: Player) => number
  /** A quiet line below it. */
  note?: (player: Player) => ReactNode
}

/** The first three; the winner stands in the middle. */
export function LeaderboardPodium<Player extends RankedPlayer>(props: LeaderboardPodiumProps<Player>) {
  const { topPlayers, onPlayerClick, figure = (player) => player.elo_rating, note } = props
  if (topPlayers.length < 3) return null
  return (
    <ol className={classes.podium} aria-label="Лучшие игроки">
      {PODIUM_SLOTS.map(({ Mark, markSize, height }, index) => {
        const player = topPlayers[index]
        if (!player) return null
        const { rank } = resolvePlayerStatus(statusStatsOf(player), player.manual_rank)
        const place = index + 1
        const content = (
          <>
            <Mark className={classes.mark} size={markSize} aria-hidden />
            <span className={classes.portrait}>
              <PlayerPortrait player={player} rank={rank} size={56} namesRank />
            </span>
            <span className={classes.name}>{player.name}</span>
            <strong className="display">{formatNumber(figure(player))}</strong>
            {note && <small>{note(player)}</small>}
            <b className={classes.plinth} style={{ height }}>
              {place}
            </b>
          </>
        )
        return (
          <li key={player.id} className={classes.column} data-place={place}>
            {onPlayerClick ? (
              <UnstyledButton className={classes.player} onClick={() => onPlayerClick(player)}>
                {content}
              </UnstyledButton>
            ) : (
              <div className={classes.player}>{content}</div>
            )}
          </li>
        )
      })}
    </ol>
  )
}

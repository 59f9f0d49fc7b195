import { TrendingUp } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/format.ts'
import { WaitingRows } from '@/ui/States.tsx'
import type { RankedPlayer } from '../ranked-player.ts'
import { PlayerPortrait } from './PlayerPortrait.tsx'
import classes from './PlayerStatsCard.module.css'
import { getStatusProgress, resolvePlayerStatus, statusStatsOf } from './player-statuses.ts'
import { RankBadge } from './RankBadge.tsx'
import { StatusProgressBar } from './StatusProgressBar.tsx'

interface PlayerStatsCardProps {
  /** Undefined while they are being read. */
  playerStats:
    | (RankedPlayer & {
        /** Which of his ratings it is. */
        ratingName: string
      })
    | undefined
  /** His place in a list, from 1. */
  position?: number
  /** Where a press leads; empty for a card that only shows. */
  linkTo?: string
  onClick?: () => void
}

/** A player at a glance: the way from many pages to his profile. */
export function PlayerStatsCard(props: PlayerStatsCardProps) {
  const { playerStats, position = 0, linkTo = '/profile', onClick } = props
  if (!playerStats) return <WaitingRows count={1} height="9.5rem" />
  const stats = statusStatsOf(playerStats)
  const { rank } = resolvePlayerStatus(stats, playerStats.manual_rank)
  const { next, progress } = getStatusProgress(stats)
  return (
    <Card
      {...(onClick ? { onClick } : linkTo && { to: linkTo })}
      title={playerStats.name}
      caption={playerStats.ratingName}
    >
      <div className={classes.player}>
        <PlayerPortrait player={playerStats} rank={rank} size={56} />
        <div>
          <p>
            <b>
              <TrendingUp size={16} aria-hidden /> {formatNumber(stats.rating)}
            </b>
            <span>{counted(stats.gamesPlayed, GAMES)}</span>
            <span>{counted(stats.wins, VICTORIES)}</span>
            {position > 0 && <span>#{position}</span>}
          </p>
          <p>
            <RankBadge rank={rank} />
            <span className={classes.next}>{next ? `→ ${next.name} ${Math.round(progress)}%` : 'MAX ✦'}</span>
          </p>
        </div>
      </div>
      <StatusProgressBar
        value={progress}
        color={rank.color}
        label={next ? `До статуса ${next.name}` : 'Высший статус'}
      />
    </Card>
  )
}

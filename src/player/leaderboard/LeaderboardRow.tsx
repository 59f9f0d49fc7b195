import { Badge, Text } from '@mantine/core'
import { TrendingUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { Row } from '@/ui/lists/Row.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { counted, formatNumber, VICTORIES } from '@/ui/text/format.ts'
import type { RankedPlayer } from '../ranked-player.ts'
import { PlayerPortrait } from '../ranks/PlayerPortrait.tsx'
import { resolvePlayerStatus, statusStatsOf } from '../ranks/player-statuses.ts'
import { StatusBadge } from '../ranks/StatusBadge.tsx'
import classes from './LeaderboardRow.module.css'

interface LeaderboardRowProps {
  player: RankedPlayer
  rank: number
  /** Without it the row leads to the player's page. */
  onClick?: () => void
  isCurrentUser?: boolean
  /** What marks him. */
  badge?: string
  /** Gained or lost in the chosen time. */
  delta?: number | null
  /** In place of his rank and victories, where there is little room: the frame of his picture tells the rank. */
  note?: ReactNode
  /** Victories stand in a column, which the page names. */
  hasColumns?: boolean
}

/** A player's line in a ranking. */
export function LeaderboardRow(props: LeaderboardRowProps) {
  const { player, rank, onClick, isCurrentUser, badge = 'Вы', delta, note, hasColumns } = props
  const stats = statusStatsOf(player)
  const { rank: status } = resolvePlayerStatus(stats, player.manual_rank)
  return (
    <Row
      leading={
        <>
          <PlaceBadge place={rank} />
          <PlayerPortrait player={player} rank={status} size={44} />
        </>
      }
      title={
        <span className={classes.name}>
          <Text span fw={700} c={isCurrentUser ? 'accent' : undefined} lineClamp={1}>
            {player.name}
          </Text>
          {isCurrentUser && (
            <Badge variant="filled" size="sm">
              {badge}
            </Badge>
          )}
        </span>
      }
      caption={
        note ?? (
          <>
            <StatusBadge {...stats} />
            {!hasColumns && <span>{counted(player.wins, VICTORIES)}</span>}
          </>
        )
      }
      figure={
        <div className={hasColumns ? classes.columns : undefined} data-own={isCurrentUser || undefined}>
          {hasColumns && <span>{formatNumber(player.wins)}</span>}
          <div>
            {formatNumber(player.elo_rating)}
            <div>
              {delta ? (
                <PointsChange points={delta} />
              ) : (
                !note && (
                  <TrendingUp
                    className={classes.still}
                    data-top={rank <= 3 || undefined}
                    size={16}
                    aria-hidden
                  />
                )
              )}
            </div>
          </div>
        </div>
      }
      {...(onClick ? { onClick } : { to: `/player/${player.id}` })}
      isSelected={isCurrentUser || undefined}
    />
  )
}

import { Badge, Text } from '@mantine/core'
import { Row } from '@/ui/lists/Row.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { counted, formatNumber, VICTORIES } from '@/ui/text/format.ts'
import type { RankedPlayer } from '../ranked-player.ts'
import { PlayerPortrait } from '../ranks/PlayerPortrait.tsx'
import { resolvePlayerStatus, statusStatsOf } from '../ranks/player-statuses.ts'
import { StatusBadge } from '../ranks/StatusBadge.tsx'

interface LeaderboardRowProps {
  player: RankedPlayer
  rank: number
  /** Without it the row leads to the player's page. */
  onClick?: () => void
  isCurrentUser?: boolean
  /** What marks him. */
  badge?: string
  /** Gained or lost in the chosen time; nothing is said of none. */
  delta?: number | null
  /** In place of his rank and victories, where there is little room: the frame of his picture tells the rank. */
  note?: string
}

/** A player's line in a ranking. */
export function LeaderboardRow(props: LeaderboardRowProps) {
  const { player, rank, onClick, isCurrentUser, badge = 'Вы', delta, note } = props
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
        <Text span fw={700} c={isCurrentUser ? 'accent' : undefined} lineClamp={1}>
          {player.name}{' '}
          {isCurrentUser && (
            <Badge variant="filled" size="sm">
              {badge}
            </Badge>
          )}
        </Text>
      }
      caption={
        note ?? (
          <>
            <StatusBadge {...stats} />
            <span>{counted(player.wins, VICTORIES)}</span>
          </>
        )
      }
      figure={
        <>
          {formatNumber(player.elo_rating)}
          {delta ? (
            <div>
              <PointsChange points={delta} />
            </div>
          ) : null}
        </>
      }
      {...(onClick ? { onClick } : { to: `/player/${player.id}` })}
      isSelected={isCurrentUser || undefined}
    />
  )
}

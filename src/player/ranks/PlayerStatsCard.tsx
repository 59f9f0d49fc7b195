/*
 * Sums up one player in a form that can be pressed: a list row on a phone, a card elsewhere. The
 * record is first turned into status figures, and from these come the rank, the next rank, the
 * share of the rating band and the line of facts. Both layouts draw on the same values, so they
 * say the same of a player and differ only in arrangement.
 */
import { Text } from '@mantine/core'
import { TrendingUp } from 'lucide-react'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, VICTORIES } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { RankedPlayer } from '../ranked-player.ts'
import { RATINGS, type Rating } from '../ratings.ts'
import { PlayerPortrait } from './PlayerPortrait.tsx'
import classes from './PlayerStatsCard.module.css'
import {
  countGames,
  getRatingBand,
  getStatusProgress,
  resolvePlayerStatus,
  statusStatsOf,
} from './player-statuses.ts'
import { RankBadge } from './RankBadge.tsx'
import { WayToNextRank } from './WayToNextRank.tsx'

interface PlayerStatsCardProps {
  /** Undefined while they are being read. */
  playerStats:
    | (RankedPlayer & {
        /** Which of his ratings it is; that over all clubs, unless something else is said. */
        rating?: Rating
      })
    | undefined
  /** His place in a list, from 1. */
  position?: number
  /** Opens the profile where that is no page of its own. */
  onClick?: () => void
}

/** A player at a glance: the way from many pages to his profile. On a phone it is one row, and leaves room for the page. */
export function PlayerStatsCard(props: PlayerStatsCardProps) {
  const { playerStats, position = 0, onClick } = props
  // Asked before the early return, since hooks have to run in the same order on every render; the
  // placeholder's height needs the answer too.
  const isPhone = useScreen('phone')
  if (!playerStats) return <WaitingRows count={1} height={isPhone ? '4.7rem' : '8.25rem'} />
  const stats = statusStatsOf(playerStats)
  const { rank } = resolvePlayerStatus(stats, playerStats.manual_rank)
  // Goes by the figures alone, so beside a rank given by hand `next` may be a lower one.
  const { next } = getStatusProgress(stats)
  // A rating of 1200 is 200 into its band of 500, which gives 40.
  const band = getRatingBand(stats.rating)
  const ratingName = RATINGS[playerStats.rating ?? 'earned'].name
  // Without a place `position` is 0, the comparison yields false and the filter drops it, so «#0»
  // never appears.
  const facts = [countGames(stats), counted(stats.wins, VICTORIES), position > 0 && `#${position}`]
    .filter(Boolean)
    .join(' · ')
  // Either a handler or a link to the profile, never both; the row and the card spread the same
  // object.
  const press = onClick ? { onClick } : { to: '/profile' }
  const way = (
    <>
      <WayToNextRank rank={rank} next={next} progress={band} />
      <span>{next ? `→ ${next.name} ${Math.round(band)}%` : 'MAX ✦'}</span>
    </>
  )
  if (isPhone)
    return (
      <RowList rows={[playerStats]}>
        {(player) => (
          <Row
            key={player.id}
            {...press}
            leading={<PlayerPortrait player={player} rank={rank} size={44} />}
            title={
              <span className={classes.title} data-colour={rank.color}>
                <span>{player.name}</span> <small>{rank.name}</small>
              </span>
            }
            caption={
              <>
                {facts} <div className={classes.way}>{way}</div>
              </>
            }
            figure={
              <>
                {formatNumber(stats.rating)} <small>{ratingName}</small>
              </>
            }
          />
        )}
      </RowList>
    )
  // `RankBadge` names the rank here, as the title does on a phone, so the portrait is not told to
  // name it as well.
  return (
    <Card
      {...press}
      leading={<PlayerPortrait player={playerStats} rank={rank} size={48} />}
      title={
        <Text span inherit lineClamp={2}>
          {playerStats.name}
        </Text>
      }
      caption={<small>{facts}</small>}
      actions={
        <p className={classes.rating}>
          <b>
            <TrendingUp size={16} aria-hidden /> {formatNumber(stats.rating)}
          </b>
          {ratingName}
        </p>
      }
    >
      <div className={classes.way}>
        <RankBadge rank={rank} />
        {way}
      </div>
    </Card>
  )
}

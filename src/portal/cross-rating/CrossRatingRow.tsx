/*
 * Lays out one player of the ranking for a wide screen or a phone, together with the column names
 * above. A wide row puts rating, month change, trend and club dots side by side; a narrow one
 * keeps the rating and moves the number of clubs into the caption. The address built here is
 * shared by other lists that lead to the same profile.
 */
import { Badge } from '@mantine/core'
import type { ReactNode } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Sparkline } from '@/ui/charts/Sparkline.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { CLUBS, counted, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { ClubDots } from './ClubDots.tsx'
import classes from './CrossRatingRow.module.css'
import type { CrossRatedPlayer } from './queries.ts'

/**
 * CrossProfilePage reads the same id parameter, so the two must change together.
 */
export const crossProfileOf = (player: { id: string }) => `/cross-profile?id=${player.id}`

const DOTS = 4

/** What stands in the columns; a phone has the first. */
export const CrossRatingColumns = ({ children }: { children: ReactNode }) => (
  <div className={classes.names}>{children}</div>
)

/** A player of the city's ranking; the row leads to him over all his clubs. */
export function CrossRatingRow({ player, isOwn }: { player: CrossRatedPlayer; isOwn?: boolean }) {
  const isWide = useScreen('desktop')
  const { clubs, trend, monthChange } = player
  const figures = [counted(player.games_played, GAMES), counted(player.wins, VICTORIES)]
  // A phone has no column of dots, so the clubs are counted in the caption instead; a player
  // without clubs gets no such count.
  if (!isWide && clubs.length) figures.push(counted(clubs.length, CLUBS))
  // A month change of 0 shows a dash, and a negative one also sets data-loss on the trend. A trend
  // needs at least two values to make a line, so one game gives a dash too. False flags become
  // undefined so that the data attributes are left out entirely.
  return (
    <Row
      leading={
        <>
          <PlaceBadge place={player.place} />
          <PlayerAvatar player={player} size={44} />
        </>
      }
      title={
        <>
          {player.name}{' '}
          {isOwn && (
            <Badge variant="filled" size="sm">
              Вы
            </Badge>
          )}
        </>
      }
      caption={figures.join(' • ')}
      figure={
        isWide ? (
          <span className={classes.figures} data-own={isOwn || undefined}>
            <span>{formatNumber(player.rating)}</span>
            <span>{monthChange ? <PointsChange points={monthChange} /> : '—'}</span>
            <span className={classes.trend} data-loss={monthChange < 0 || undefined}>
              {trend.length > 1 ? <Sparkline values={trend} label="Последние игры" /> : '—'}
            </span>
            <span>
              <ClubDots clubs={clubs} most={DOTS} describe={({ name, games }) => `${name} (${games})`} />
            </span>
          </span>
        ) : (
          formatNumber(player.rating)
        )
      }
      to={crossProfileOf(player)}
      isSelected={isOwn || undefined}
    />
  )
}

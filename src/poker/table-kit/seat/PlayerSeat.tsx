import { memo, type ReactNode } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { type DisplayFormat, formatChips } from '../amounts.ts'
import type { SeatPosition } from '../places.ts'
import type { CardBack } from '../playing-cards/PlayingCard.tsx'
import type { ShowdownPlayer, TablePlayer } from '../table-state.ts'
import { HeroCards } from './HeroCards.tsx'
import { HoleCards } from './HoleCards.tsx'
import classes from './PlayerSeat.module.css'

interface PlayerSeatProps {
  player: TablePlayer
  position: SeatPosition
  isHero: boolean
  marker?: 'D' | 'SB' | 'BB'
  /** Around the picture of whoever acts. */
  ring?: ReactNode
  heroCards?: readonly string[]
  /** Whether cards have been dealt that he still holds. */
  hasCards: boolean
  showdown?: ShowdownPlayer
  bigBlind: number
  displayFormat: DisplayFormat
  back: CardBack
  useFourColor: boolean
}

const isKnown = (cards: readonly string[] | undefined): cards is readonly string[] =>
  Boolean(cards && cards.length > 1 && !cards.slice(0, 2).includes('??'))

/** A player at his place: everything is measured from the middle of his picture. */
export const PlayerSeat = memo(function PlayerSeat(props: PlayerSeatProps) {
  const { player, position, isHero, marker, ring, heroCards, hasCards, showdown } = props
  const { bigBlind, displayFormat, back, useFourColor } = props
  const { isFolded = false, isAllIn, isWinner = false } = player
  const open = showdown && [showdown.holeCards, player.holeCards].find(isKnown)
  return (
    <article
      className={classes.seat}
      style={{ left: `${position.x}%`, top: `${position.y}%` }}
      data-seat={player.seatNumber}
      data-side={position.x > 50 ? 'left' : 'right'}
      data-hero={isHero || undefined}
      data-folded={isFolded || undefined}
      data-state={isWinner ? 'winner' : isAllIn ? 'all-in' : undefined}
      aria-label={`Место ${player.seatNumber + 1}`}
    >
      {!isHero && hasCards && (
        <HoleCards
          cards={open ?? player.holeCards ?? []}
          isOpen={Boolean(open)}
          handName={showdown?.handName ?? player.handName}
          isWinner={isWinner}
          winningCardIndices={player.winningCardIndices}
          back={back}
          useFourColor={useFourColor}
        />
      )}
      <span className={classes.picture}>
        <PlayerAvatar
          player={{ id: player.playerId, name: player.name, avatar_url: player.avatarUrl ?? null }}
          size="calc(56 * var(--u))"
        />
      </span>
      {ring}
      {marker && (
        <span key={marker} className={classes.marker} data-marker={marker}>
          {marker}
        </span>
      )}
      <span className={classes.plate}>
        <span className={classes.name}>{player.name}</span>
        <b>{isAllIn ? 'ALL-IN' : formatChips(player.stack, bigBlind, displayFormat)}</b>
      </span>
      {isHero && heroCards && (
        <HeroCards
          cards={heroCards}
          isFolded={isFolded}
          isWinner={isWinner}
          winningCardIndices={player.winningCardIndices}
          useFourColor={useFourColor}
        />
      )}
    </article>
  )
})

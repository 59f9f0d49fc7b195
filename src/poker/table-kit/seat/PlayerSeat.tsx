import { memo } from 'react'
import { NextFrame } from '@/ui/scrolling/NextFrame.tsx'
import { maskBotNameById } from '../../bots/nicknames.ts'
import type { ShownPlayer } from '../../protocol.ts'
import { type DisplayFormat, formatChips } from '../amounts.ts'
import type { SeatPosition } from '../places.ts'
import type { TablePlayer } from '../table-state.ts'
import type { CardBack } from '../themes.ts'
import { TimeBankBadge } from '../turn-timer/TimeBankBadge.tsx'
import { TurnTimerRing } from '../turn-timer/TurnTimerRing.tsx'
import type { Turn } from '../turn-timer/turn.ts'
import { ActionBubble } from './ActionBubble.tsx'
import { HeroCards } from './HeroCards.tsx'
import { HoleCards } from './HoleCards.tsx'
import classes from './PlayerSeat.module.css'
import { SeatBadges } from './SeatBadges.tsx'
import { SeatPicture } from './SeatPicture.tsx'

interface PlayerSeatProps {
  player: TablePlayer
  position: SeatPosition
  isHero: boolean
  marker?: 'D' | 'SB' | 'BB'
  /** While he has to act. */
  turn?: Turn | null
  /** Counts the hands: each gets new elements for its cards, so nothing is left of the last one's animations. */
  hand: number
  heroCards?: readonly string[]
  /** What he holds with the board. */
  heroHand?: string
  /** His hand has lost, and his cards fade away. */
  isMucked?: boolean
  /** Whether cards have been dealt that he still holds. */
  hasCards: boolean
  /** His cards, once everybody may see them. */
  openCards?: readonly string[]
  /** What he has shown at the end: the hand's name, and the cards that make it. */
  shown?: Pick<ShownPlayer, 'handName' | 'bestCards'>
  isWinner?: boolean
  bigBlind: number
  displayFormat: DisplayFormat
  back: CardBack
  useFourColor: boolean
  /** Only for a bot, whose seat may be taken. */
  onTake?: (seatNumber: number) => void
}

/** Signs that fit under a picture in the usual size. */
const LONG_STACK = 9

/** A player at his place: everything is measured from the middle of his picture. */
export const PlayerSeat = memo(function PlayerSeat(props: PlayerSeatProps) {
  const { player, position, isHero, marker, turn, hand, heroCards, heroHand, hasCards } = props
  const { openCards, shown, isWinner = false, bigBlind, displayFormat, back, useFourColor, onTake } = props
  const { isFolded = false, isAllIn } = player
  const name = maskBotNameById(player.playerId, player.name)
  const stack = isAllIn ? 'ALL-IN' : formatChips(player.stack, bigBlind, displayFormat)
  return (
    <article
      className={classes.seat}
      style={{ left: `${position.x}%`, top: `${position.y}%` }}
      data-seat={player.seatNumber}
      data-side={position.x > 50 ? 'left' : 'right'}
      data-hero={isHero || undefined}
      data-folded={isFolded || undefined}
      data-mucked={props.isMucked || undefined}
      data-state={isWinner ? 'winner' : isAllIn ? 'all-in' : undefined}
      aria-label={`Место ${player.seatNumber + 1}`}
    >
      {!isHero && (
        <HoleCards
          count={player.holeCards?.length ?? 0}
          isHeld={hasCards}
          openCards={openCards}
          handName={shown?.handName}
          isWinner={isWinner}
          bestCards={shown?.bestCards}
          back={back}
          useFourColor={useFourColor}
        />
      )}
      <SeatPicture
        playerId={player.playerId}
        name={name}
        avatarUrl={player.avatarUrl}
        position={position}
        isHero={isHero}
      />
      <SeatBadges player={player} />
      {turn && !isFolded && (
        <NextFrame>
          <TurnTimerRing turn={turn} />
        </NextFrame>
      )}
      {turn?.isTimeBank && isHero && <TimeBankBadge turn={turn} />}
      {marker && (
        <span key={marker} className={classes.marker} data-marker={marker}>
          {marker}
        </span>
      )}
      <span className={classes.plate}>
        <span className={classes.name}>{name}</span>
        <b data-long={stack.length > LONG_STACK || undefined}>{stack}</b>
      </span>
      {isHero && heroCards && (
        <HeroCards
          key={`hero${hand}`}
          cards={heroCards}
          isFolded={isFolded}
          handName={heroHand}
          isWinner={isWinner}
          bestCards={shown?.bestCards}
          useFourColor={useFourColor}
        />
      )}
      <ActionBubble
        action={isFolded || openCards ? undefined : player.lastAction}
        amount={player.lastAmount ?? player.betAmount}
      />
      {onTake && (
        <button
          type="button"
          className={classes.take}
          aria-label={`Сесть на место ${player.seatNumber + 1}`}
          onClick={() => onTake(player.seatNumber)}
        >
          Сесть
        </button>
      )}
    </article>
  )
})

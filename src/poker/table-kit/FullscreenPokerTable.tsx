/*
 * Puts the players of `tableState` at the places of a drawn table and hands what changes to the
 * scenes. The measured box decides between upright and lying, and with the number of seats it
 * gives the positions, the scale and the spots for bets. Each place on the screen, a slot, is then
 * matched with a seat number through one rotation, and with the player who sits there. Seats, bets
 * and the layout for the scenes all read from these same places, so a flight ends where the thing
 * itself is drawn.
 */
import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react'
import { useEqualParts } from '@/ui/lists/use-equal-parts.ts'
import { NextFrame } from '@/ui/scrolling/NextFrame.tsx'
import { safeHandName } from '../cards/hand-name.ts'
import centre from './centre/Centre.module.css'
import { CommunityBoard } from './centre/CommunityBoard.tsx'
import { PotDisplay } from './centre/PotDisplay.tsx'
import { BetDisplay } from './chips/BetDisplay.tsx'
import { prepareChips } from './chips/chip-picture.ts'
import classes from './FullscreenPokerTable.module.css'
import { TableFelt } from './felt/TableFelt.tsx'
import { getCalibratedBetOffset, getSeatPositions } from './places.ts'
import { usePokerPreferences } from './preferences.ts'
import { openCardsOf, type PhaseTimings, showdownOf } from './scenes/scenes.ts'
import { useStage, useView } from './scenes/use-view.ts'
import { FreeSeat } from './seat/FreeSeat.tsx'
import { PlayerSeat } from './seat/PlayerSeat.tsx'
import { dealOrder, type Rotation, seatAt, slotOf } from './slots.ts'
import { betSpot, boardCardWidth, CENTRE, isUprightBox, roomOf } from './spots.ts'
import type { TablePlayer, TableState } from './table-state.ts'
import type { Turn } from './turn-timer/turn.ts'
import { useSize } from './use-size.ts'

interface FullscreenPokerTableProps {
  /** The table as it is now; what has changed since the last one is played as a scene. */
  tableState: TableState
  /** From 2 to 9. */
  maxSeats?: number
  /** The seat of whoever looks, null for somebody who only watches. */
  heroSeat?: number | null
  /** His cards. */
  heroCards?: readonly string[]
  /** How long the player to act has. No clock redraws the table: pass another object only when this changes. */
  turn?: Turn | null
  /** Whether free seats, and those of bots, may be taken. */
  canJoinTable?: boolean
  onSeatClick?: (seatNumber: number) => void
  /** How long the server lets the cards of a street wait. */
  phaseTimings?: PhaseTimings | null
  /** What else is to be seen below the board. */
  children?: ReactNode
}

/** From here on a card of the board has room for two corners. */
const SMALL = 0.87

function markerOf(
  { seatNumber }: TablePlayer,
  { phase, dealerSeat, smallBlindSeat, bigBlindSeat }: TableState,
) {
  // The button goes before the blinds, as a seat has room for one marker: where the dealer also
  // has the small blind, he shows D and nobody shows SB.
  if (seatNumber === dealerSeat) return 'D'
  // Between hands the state may still name the blinds of the last one; only the button stays
  // marked.
  if (phase === 'waiting') return undefined
  if (seatNumber === bigBlindSeat) return 'BB'
  return seatNumber === smallBlindSeat ? 'SB' : undefined
}

/** The drawn table: it fills the box that it is given, upright or lying, and knows nothing of the game's rules. */
export function FullscreenPokerTable(props: FullscreenPokerTableProps) {
  const { maxSeats = 6, heroSeat = null, turn, canJoinTable, onSeatClick } = props
  const tableState = useEqualParts(props.tableState)
  const heroCards = useEqualParts(props.heroCards ?? [])
  const { players, phase, smallBlind, bigBlind, dealerSeat, winners, hasOpenCards } = tableState
  const { preferences, currentTableTheme, currentCardBack } = usePokerPreferences()
  const {
    displayFormat,
    preferredSeatRotation,
    cardStyle,
    fastAnimations,
    showBetAmounts,
    showHandStrength,
    showConfetti,
    autoMuckLosingHand,
  } = preferences
  const useFourColor = cardStyle === 'fourcolor'

  const box = useRef<HTMLDivElement>(null)
  // An empty layer for the scenes. React renders it without children, so a redraw of the table has
  // nothing to put back in it.
  const flights = useRef<HTMLDivElement>(null)
  const size = useSize(box)
  const isUpright = isUprightBox(size)
  const positions = useEqualParts(getSeatPositions(maxSeats, isUpright))
  // Count the positions that were really given instead of `maxSeats`, so that the scale and the
  // bet offsets fit the slots that are drawn.
  const room = roomOf(size, positions.length)
  // Used in both directions, from slot to seat by `seatAt` and back by `slotOf`. Both need this
  // same object, or a bet would fly to somebody else's place.
  const rotation: Rotation = { maxSeats, heroSeat, preferred: preferredSeatRotation }
  const bets = useEqualParts(
    positions.map((position, slot) =>
      betSpot(position, room, getCalibratedBetOffset(slot, positions.length, isUpright)),
    ),
  )
  // Without leave to join, neither free seats nor those of bots get a handler, even if the caller
  // passed one.
  const onTake = canJoinTable ? onSeatClick : undefined
  // One entry for each slot, with or without a player. Should two players have the same seat
  // number, the later one in the list is drawn; one whose number belongs to no slot isn't drawn at
  // all.
  const places = positions.map((position, slot) => {
    const seatNumber = seatAt(slot, rotation)
    return {
      seatNumber,
      position,
      player: players.findLast((one) => one.seatNumber === seatNumber),
      bet: bets[slot] ?? CENTRE,
    }
  })

  // False for everybody while there are no winners. Mucking therefore also asks whether there are
  // any, or all hands would count as lost from the start.
  const hasWon = ({ playerId }: Pick<TablePlayer, 'playerId'>) =>
    winners?.some((one) => one.playerId === playerId) ?? false
  // Named from his cards and the first board only; a second board doesn't count here.
  const heroHand = showHandStrength ? safeHandName(heroCards, tableState.communityCards) : undefined

  // Says whether the cards of this hand have been dealt on the screen, which can differ from the
  // state. At showdown the seats show cards regardless of it.
  const view = useView(tableState, props.phaseTimings)
  const placeOf = (seat: number) => places[slotOf(seat, rotation)]
  // What the scenes need to find their way on the screen, by seat number. Without confetti the
  // hero's seat is withheld here only; the seats below still know him.
  const layout = {
    room,
    dealOrder: dealOrder(players, dealerSeat, rotation),
    // An unknown seat gives the centre: spreading undefined adds nothing, while a known position
    // overwrites the centre's values.
    seatSpot: (seat: number) => ({ ...CENTRE, ...placeOf(seat)?.position }),
    betSpot: (seat: number) => placeOf(seat)?.bet ?? CENTRE,
    bigBlind,
    heroSeat: showConfetti ? heroSeat : null,
  }
  // Gets the refs themselves and not their elements, since both are still empty during the first
  // render.
  useStage(view, layout, fastAnimations, { table: box, flights })
  useEffect(() => {
    prepareChips()
  }, [])

  // The data attributes fall back to undefined because React then leaves them out; false would be
  // written as text, and a style that asks only for the attribute would still match. Seats and
  // bets are keyed by seat number, not slot, so they keep their component when the rotation moves
  // them.
  return (
    <div
      ref={box}
      className={classes.box}
      style={
        {
          '--u': `${room.unit}px`,
          '--board-room': boardCardWidth(positions, bets, room),
        } as CSSProperties
      }
      data-upright={isUpright || undefined}
      data-boards={tableState.secondBoard?.length ? 2 : undefined}
      data-small={room.unit < SMALL || undefined}
    >
      <TableFelt themeColor={currentTableTheme.color} wideMode={isUpright} />
      <div className={centre.centre}>
        {tableState.pot > 0 && (
          <NextFrame>
            <PotDisplay
              pot={tableState.pot}
              smallBlind={smallBlind}
              bigBlind={bigBlind}
              displayFormat={displayFormat}
            />
          </NextFrame>
        )}
        <CommunityBoard
          cards={tableState.communityCards}
          secondCards={tableState.secondBoard}
          phase={phase}
          showdownPlayers={tableState.showdownPlayers}
          winners={winners}
          useFourColor={useFourColor}
        />
        {props.children}
      </div>
      {places.map(({ seatNumber, position, player }) =>
        player ? (
          <PlayerSeat
            key={seatNumber}
            player={player}
            position={position}
            isHero={seatNumber === heroSeat}
            marker={markerOf(player, tableState)}
            turn={seatNumber === tableState.currentPlayerSeat ? turn : undefined}
            hand={view.hand}
            heroCards={seatNumber === heroSeat && phase !== 'waiting' ? heroCards : undefined}
            heroHand={seatNumber === heroSeat ? heroHand : undefined}
            isMucked={autoMuckLosingHand && Boolean(winners?.length) && !hasOpenCards && !hasWon(player)}
            hasCards={
              (view.isDealt || phase === 'showdown') && !player.isFolded && !!player.holeCards?.length
            }
            openCards={openCardsOf(player, tableState)}
            shown={showdownOf(player, tableState)}
            isWinner={hasWon(player)}
            bigBlind={bigBlind}
            displayFormat={displayFormat}
            back={currentCardBack}
            useFourColor={useFourColor}
            onTake={player.isBot ? onTake : undefined}
          />
        ) : (
          <FreeSeat key={seatNumber} seatNumber={seatNumber} position={position} onTake={onTake} />
        ),
      )}
      {places.map(({ seatNumber, player, bet }) => {
        // A free seat counts as no bet. The comparison with 0 matters in what is returned: a bare
        // 0 would be printed on the table, false is not. Where amounts are switched off, the bet
        // is still drawn but gets no format.
        const amount = player?.betAmount ?? 0
        return (
          amount > 0 && (
            <NextFrame key={seatNumber}>
              <BetDisplay
                amount={amount}
                spot={bet}
                bigBlind={bigBlind}
                displayFormat={showBetAmounts ? displayFormat : undefined}
              />
            </NextFrame>
          )
        )
      })}
      <div ref={flights} className={classes.flights} aria-hidden />
    </div>
  )
}

import { useRef } from 'react'
import centre from './centre/Centre.module.css'
import { CommunityBoard } from './centre/CommunityBoard.tsx'
import { PotDisplay } from './centre/PotDisplay.tsx'
import { BetDisplay } from './chips/BetDisplay.tsx'
import classes from './FullscreenPokerTable.module.css'
import { TableFelt } from './felt/TableFelt.tsx'
import { getCalibratedBetOffset, getSeatPositions } from './places.ts'
import { FreeSeat } from './seat/FreeSeat.tsx'
import { PlayerSeat } from './seat/PlayerSeat.tsx'
import { type Rotation, seatAt } from './slots.ts'
import { betSpot } from './spots.ts'
import type { TablePlayer, TableState } from './table-state.ts'
import type { Turn } from './turn.ts'
import { useUpright } from './use-upright.ts'

interface FullscreenPokerTableProps {
  /** The table as it is now; what has changed since the last one is played as a scene. */
  tableState: TableState
  /** From 2 to 9. */
  maxSeats?: number
  /** The seat of whoever looks, null for somebody who only watches. */
  heroSeat?: number | null
  /** His cards. */
  heroCards?: readonly string[]
  /** How long the player to act has; a new object only when that changes. */
  turn?: Turn | null
  /** Whether free seats, and those of bots, may be taken. */
  canJoinTable?: boolean
  onSeatClick?: (seatNumber: number) => void
}

const BACK = { accentColor: '#ff7a00', pattern: 'grid' }

function markerOf({ seatNumber }: TablePlayer, { dealerSeat, smallBlindSeat, bigBlindSeat }: TableState) {
  if (seatNumber === dealerSeat) return 'D'
  if (seatNumber === bigBlindSeat) return 'BB'
  return seatNumber === smallBlindSeat ? 'SB' : undefined
}

/** The drawn table: it fills the box that it is given, upright or lying, and knows nothing of the game's rules. */
export function FullscreenPokerTable(props: FullscreenPokerTableProps) {
  const { tableState, maxSeats = 6, heroSeat = null, heroCards, canJoinTable, onSeatClick } = props
  const { players, phase, pot, communityCards, smallBlind, bigBlind } = tableState
  const box = useRef<HTMLDivElement>(null)
  const isUpright = useUpright(box)
  const positions = getSeatPositions(maxSeats, isUpright)
  const rotation: Rotation = { maxSeats, heroSeat, preferred: 0 }
  const displayFormat = 'chips'
  return (
    <div ref={box} className={classes.box}>
      <div className={classes.table}>
        <TableFelt themeColor="#0a1628" wideMode={isUpright} />
        <div className={centre.centre}>
          <PotDisplay pot={pot} smallBlind={smallBlind} bigBlind={bigBlind} displayFormat={displayFormat} />
          <CommunityBoard
            cards={communityCards}
            phase={phase}
            winningCardIndices={players.find((one) => one.isWinner)?.communityCardIndices}
          />
        </div>
        {positions.map((position, slot) => {
          const seatNumber = seatAt(slot, rotation)
          const player = players.findLast((one) => one.seatNumber === seatNumber)
          if (!player)
            return (
              <FreeSeat
                key={seatNumber}
                seatNumber={seatNumber}
                position={position}
                onTake={canJoinTable ? onSeatClick : undefined}
              />
            )
          return (
            <PlayerSeat
              key={seatNumber}
              player={player}
              position={position}
              isHero={seatNumber === heroSeat}
              marker={markerOf(player, tableState)}
              heroCards={seatNumber === heroSeat ? heroCards : undefined}
              hasCards={phase !== 'waiting' && !player.isFolded && !player.isSittingOut}
              showdown={tableState.showdownPlayers?.find((one) => one.playerId === player.playerId)}
              bigBlind={bigBlind}
              displayFormat={displayFormat}
              back={BACK}
              useFourColor={false}
            />
          )
        })}
        {positions.map((position, slot) => {
          const player = players.find((one) => one.seatNumber === seatAt(slot, rotation))
          if (!player?.betAmount) return null
          return (
            <BetDisplay
              key={player.seatNumber}
              amount={player.betAmount}
              spot={betSpot(position, isUpright, getCalibratedBetOffset(slot, positions.length, isUpright))}
              bigBlind={bigBlind}
              displayFormat={displayFormat}
            />
          )
        })}
      </div>
    </div>
  )
}

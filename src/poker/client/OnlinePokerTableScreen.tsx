import { useCalibrationSync } from '../table-kit/calibration/sync.ts'
import { FullscreenPokerTable } from '../table-kit/FullscreenPokerTable.tsx'
import { drawTable } from './drawn-table.ts'
import classes from './OnlinePokerTableScreen.module.css'
import { useGameServerTable } from './use-game-table.ts'

export interface OnlinePokerTableScreenProps {
  tableId: string
  /** Null for somebody who only watches, and at the practice table. */
  playerId: string | null
  minBuyIn?: number
  maxBuyIn?: number
  /** Diamonds in the wallet. */
  playerBalance?: number
  isSpectator?: boolean
  maxSeats?: number
  /** The player has left the table. */
  onLeave?: () => void
}

/** One online table, over the whole window. */
export function OnlinePokerTableScreen({ tableId, playerId, maxSeats = 6 }: OnlinePokerTableScreenProps) {
  useCalibrationSync()
  const game = useGameServerTable({ tableId, playerId })
  return (
    <div className={classes.screen}>
      <FullscreenPokerTable
        tableState={drawTable(game)}
        maxSeats={maxSeats}
        heroSeat={game.mySeat}
        heroCards={game.myCards}
        turn={game.turn}
        phaseTimings={game.phaseTimings}
      />
    </div>
  )
}

import { memo } from 'react'
import { type DisplayFormat, formatBigBlinds, formatCompactChips } from '../amounts.ts'
import { atSpot, type Spot } from '../spots.ts'
import { ChipStack } from './ChipStack.tsx'
import classes from './Chips.module.css'

interface BetDisplayProps {
  amount: number
  spot: Spot
  bigBlind: number
  /** Missing where only the chips are shown. */
  displayFormat?: DisplayFormat
}

const countOf = (blinds: number) => (blinds >= 20 ? 4 : blinds >= 10 ? 3 : 2)

/** What a player has bet on this street, between him and the middle. */
export const BetDisplay = memo(function BetDisplay({
  amount,
  spot,
  bigBlind,
  displayFormat,
}: BetDisplayProps) {
  const blinds = bigBlind > 0 ? amount / bigBlind : 1
  return (
    <span className={classes.bet} style={atSpot(spot)}>
      <ChipStack bbValue={blinds} count={countOf(blinds)} size={26} />
      {displayFormat && (
        <span className={classes.amount}>
          {displayFormat === 'bb' ? `${formatBigBlinds(amount, bigBlind)} BB` : formatCompactChips(amount)}
        </span>
      )}
    </span>
  )
})

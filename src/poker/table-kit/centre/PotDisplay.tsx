/*
 * Shows the pot as a pile of chips with its amount, followed by the blinds. The big blind is used
 * three times: it scales the pile, goes into the formatted amount and is printed itself. Thanks to
 * memo, unchanged props cause no new rendering.
 */
import { memo } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { type DisplayFormat, formatChips } from '../amounts.ts'
import { ChipPile } from '../chips/ChipPile.tsx'
import classes from './Centre.module.css'

interface PotDisplayProps {
  pot: number
  smallBlind: number
  bigBlind: number
  displayFormat: DisplayFormat
}

export const PotDisplay = memo(function PotDisplay({
  pot,
  smallBlind,
  bigBlind,
  displayFormat,
}: PotDisplayProps) {
  return (
    <div className={classes.pot}>
      <strong>
        <ChipPile amount={pot} bigBlind={bigBlind} size={26} />
        {formatChips(pot, bigBlind, displayFormat)}
      </strong>
      <span>
        Блайнды: {formatNumber(smallBlind)}/{formatNumber(bigBlind)}
      </span>
    </div>
  )
})

/*
 * Turns an amount into stacks through pileOf and draws each as a ChipStack. The colour can serve
 * as key because pileOf gives no colour twice.
 */
import { ChipStack } from './ChipStack.tsx'
import classes from './Chips.module.css'
import { pileOf } from './chips.ts'

interface ChipPileProps {
  amount: number
  bigBlind?: number
  size?: number
}

/** An amount as chips, the dearest in front. */
export function ChipPile({ amount, bigBlind = 20, size = 22 }: ChipPileProps) {
  return (
    <span className={classes.pile}>
      {pileOf(amount, bigBlind).map((stack) => (
        <ChipStack key={stack.colour} {...stack} size={size} />
      ))}
    </span>
  )
}

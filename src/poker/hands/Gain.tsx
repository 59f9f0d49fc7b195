import { formatNumber } from '@/ui/text/format.ts'
import classes from './HandHistoryPanel.module.css'

interface GainProps {
  amount: number
  /** Else it was played for diamonds. */
  isTournament: boolean
}

/** What somebody has won or lost: a chip of a cash table is a diamond. */
export const Gain = ({ amount, isTournament }: GainProps) => (
  <span className={amount < 0 ? classes.loss : classes.gain}>
    {amount < 0 ? '' : '+'}
    {formatNumber(amount)}
    {!isTournament && ' 💎'}
  </span>
)

import { formatNumber } from '@/ui/text/format.ts'
import classes from './HandHistoryPanel.module.css'

/** Chips that somebody has won or lost. */
export const Gain = ({ amount }: { amount: number }) => (
  <span className={amount < 0 ? classes.loss : classes.gain}>
    {amount < 0 ? '' : '+'}
    {formatNumber(amount)}
  </span>
)

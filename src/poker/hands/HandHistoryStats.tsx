import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { Gain } from './Gain.tsx'
import classes from './HandHistoryPanel.module.css'
import { type HandResultRow, summarise } from './hand-results.ts'

/** Over all hands that have been read, whatever is filtered. */
export function HandHistoryStats({ rows }: { rows: readonly HandResultRow[] }) {
  const { hands, winRate, gain, biggestWin, biggestPot } = summarise(rows)
  return (
    <Figures
      isPlain
      items={[
        ['Руки', formatNumber(hands)],
        [
          'Win Rate',
          <span key="rate" className={winRate >= 50 ? classes.gain : classes.loss}>
            {winRate.toFixed(1)}%
          </span>,
        ],
        ['P/L', <Gain key="gain" amount={gain} />],
        ['Макс. выигрыш', `+${formatNumber(biggestWin)}`],
        ['Макс. банк', formatNumber(biggestPot)],
      ]}
    />
  )
}

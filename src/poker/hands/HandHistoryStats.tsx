/*
 * Sums up the hands it is given, with separate figures for cash tables and for tournaments.
 * partByMoney splits the rows first, and Summary then works out each part by itself, so the two
 * kinds of chips are not added together.
 */
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { Gain } from './Gain.tsx'
import classes from './HandHistoryPanel.module.css'
import { type HandResultRow, partByMoney, summarise } from './hand-results.ts'

/** Over all hands that have been read, whatever is filtered. */
export function HandHistoryStats({ rows }: { rows: readonly HandResultRow[] }) {
  const parts = partByMoney(rows)
  // Without rows there are no parts and nothing is drawn. The headings are needed only when both
  // kinds are present.
  return parts.map(({ isTournament, rows }) => (
    <section key={`${isTournament}`}>
      {parts.length > 1 && <SectionHeading level={3} title={isTournament ? 'Турниры' : 'Кэш-столы'} />}
      <Summary rows={rows} isTournament={isTournament} />
    </section>
  ))
}

function Summary({ rows, isTournament }: { rows: readonly HandResultRow[]; isTournament: boolean }) {
  // Cancelled hands are already left out here. One win in three hands gives "33.3%" in the colour
  // of a loss, as it is below 50.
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
        ['P/L', <Gain key="gain" amount={gain} isTournament={isTournament} />],
        ['Макс. выигрыш', `+${formatNumber(biggestWin)}`],
        ['Макс. банк', formatNumber(biggestPot)],
      ]}
    />
  )
}

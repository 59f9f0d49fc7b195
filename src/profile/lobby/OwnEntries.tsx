/*
 * Shows what a player's entry consists of: the fee or a ticket, the starting stack, and how many
 * re-entries and add-ons were bought. pricesOf gives one price for each purchase, so the counts
 * are the lengths of its lists. The total and its breakdown appear once there is a re-entry or an
 * add-on.
 */
import { groupBy } from '@/core/group-by.ts'
import { termOf } from '@/tournament/record/fields.ts'
import { entryMoney, pricesOf } from '@/tournament/record/money.ts'
import type { Tournament } from '@/tournament/record/queries.ts'
import { formatStack } from '@/tournament/schedule/facts.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatRubles } from '@/ui/text/format.ts'
import classes from './OwnEntries.module.css'
import type { OwnEntry } from './queries.ts'

interface OwnEntriesProps {
  entry: OwnEntry
  tournament: Tournament
}

/** 2×700 ₽; a price that has changed meanwhile stands by itself. */
const listPrices = (prices: readonly number[]) =>
  [...groupBy(prices, (price) => price)]
    .map(([price, sold]) => `${sold.length}×${formatRubles(price)}`)
    .join(', ')

/** What the player has bought, and what he owes for it. */
export function OwnEntries({ entry, tournament }: OwnEntriesProps) {
  const prices = pricesOf(tournament, entry)
  const [reentries, addons] = [prices.reentries.length, prices.addons.length]
  // A count of 0 makes its part the number 0, which filter(Boolean) drops. Re-entries at 700, 700
  // and 800 are told as two groups, 2× and 1×.
  const parts = [
    entry.ticket_id ? 'Взнос оплачен билетом' : `Взнос ${formatRubles(prices.entry)}`,
    reentries && `+ RE ${listPrices(prices.reentries)}`,
    addons && `+ Аддон ${listPrices(prices.addons)}`,
  ]
  // The total comes from entryMoney, while the breakdown is put together here, so a change in
  // pricing must reach both.
  return (
    <Card title="Мои входы">
      <Figures
        isPlain
        items={[
          ['Взнос', entry.ticket_id ? 'Билет' : formatRubles(prices.entry)],
          ['Нач. стек', formatStack(termOf(entry, 'starting_chips', tournament.starting_chips))],
          ['Re-entry', reentries],
          ['Аддон', addons],
        ]}
      />
      {reentries + addons > 0 && (
        <p className={classes.total}>
          <span>Итого к оплате:</span>
          <strong>{formatRubles(entryMoney(tournament, entry))}</strong>
          <small>{parts.filter(Boolean).join(' ')}</small>
        </p>
      )}
    </Card>
  )
}

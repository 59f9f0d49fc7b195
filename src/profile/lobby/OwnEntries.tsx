import { addonCount, addonFee, entryFee, reentryCount, reentryFee } from '@/tournament/record/fields.ts'
import { entryMoney } from '@/tournament/record/money.ts'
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

/** What the player has bought, and what he owes for it. */
export function OwnEntries({ entry, tournament }: OwnEntriesProps) {
  const [reentries, addons] = [reentryCount(entry), addonCount(entry)]
  const parts = [
    entry.ticket_id ? 'Взнос оплачен билетом' : `Взнос ${formatRubles(entryFee(tournament))}`,
    reentries && `+ RE ${reentries}×${formatRubles(reentryFee(tournament))}`,
    addons && `+ Аддон ${addons}×${formatRubles(addonFee(tournament))}`,
  ]
  return (
    <Card title="Мои входы">
      <Figures
        isPlain
        items={[
          ['Взнос', entry.ticket_id ? 'Билет' : formatRubles(entryFee(tournament))],
          ['Нач. стек', formatStack(tournament.starting_chips)],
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

import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import type { ClubResultsPart } from './ClubTournamentResults.tsx'

export function ClubFigures({ results: { finishers, figures }, hasKnockouts, hasHunt }: ClubResultsPart) {
  const { entries, averageRating, pool, knockouts, claimedHeads, heads, claimedRps } = figures
  return (
    <Figures
      items={[
        ['Всего участников', entries],
        ['Финишировали', finishers.length],
        ['Средний RPS клуба', formatNumber(averageRating)],
        ['Призовой фонд', formatRps(pool)],
        ...(hasKnockouts ? [['Всего нокаутов', knockouts] as const] : []),
        ...(hasHunt
          ? [[`Охота (+${formatNumber(claimedRps)} RPS)`, `🎯 ${claimedHeads}/${heads}`] as const]
          : []),
        ['RPS пул', formatNumber(pool)],
      ]}
    />
  )
}

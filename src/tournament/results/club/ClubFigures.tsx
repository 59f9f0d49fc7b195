/*
 * Lays out the totals already worked out in results as label and value pairs for one panel. It
 * counts nothing itself except the length of finishers.
 */
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import type { ClubResults } from '../club-results.ts'

export function ClubFigures({ results }: { results: ClubResults }) {
  const { finishers, figures, hasKnockouts, hasHunt } = results
  const { entries, averageRating, pool, knockouts, claimedHeads, heads, claimedRps } = figures
  // Spreading an empty array drops a conditional tile without leaving a gap.
  return (
    <Figures
      items={[
        ['Всего участников', entries],
        ['Финишировали', finishers.length],
        ['Средний RPS клуба', formatNumber(averageRating)],
        ['Призовой фонд', formatRps(pool)],
        ...(hasKnockouts ? [['Всего нокаутов', knockouts] as const] : []),
        ...(hasHunt ? [[`Охота (+${formatRps(claimedRps)})`, `🎯 ${claimedHeads}/${heads}`] as const] : []),
        ['RPS пул', formatNumber(pool)],
      ]}
    />
  )
}

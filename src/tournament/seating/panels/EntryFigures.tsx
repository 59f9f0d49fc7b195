/*
 * Draws three cards from one panel: the number of players by state, the prize money, and the
 * chips. Totals are computed from all entries together with the tournament, while the state counts
 * are lengths of the panel's lists. The viewer setting decides the labels and whether the total is
 * in roubles or points.
 */
import { SimpleGrid } from '@mantine/core'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { allowsReentry } from '../../record/formats.ts'
import { calculateRpsPool, formatRps } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { getEntryFigures } from '../entries/entry-lists.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'

/** A tournament's field and its money at a glance. A club counts its pool in roubles, the platform in points. */
export function EntryFigures({ panel: { tournament, entries, lists, settings } }: { panel: EntryPanel }) {
  const { fees, chips, averageStack, reentries, addons, tickets } = getEntryFigures(entries, tournament)
  // The rate comes from a hook, so it is read for a club too, although a club is shown the rouble
  // total instead; hooks may not be called conditionally.
  const pool = calculateRpsPool(tournament, entries, usePointsPerRouble(tournament))
  const isClub = settings.viewer === 'club'
  const sold = [
    [isClub ? `Повторные входы (${reentries})` : 'Повторные входы', formatRubles(fees.reentries)],
    [isClub ? `Доп наборы (${addons})` : 'Доп наборы', formatRubles(fees.addons)],
  ] as const
  // A club loses the two sales rows when the format has no re-entry and nothing was sold. A single
  // add-on gives 0 + 1, which is enough to bring both rows back. The platform shows them
  // regardless. The average stack is left out while nobody is playing.
  return (
    <SimpleGrid minColWidth="20rem">
      <Card title="Статистика участников">
        <Figures
          items={[
            ['Всего', entries.length],
            ['Ожидают', lists.registered.length],
            ['Активных', lists.playing.length],
            ['Выбыло', lists.eliminated.length],
          ]}
        />
      </Card>
      <Card title="Призовой фонд">
        <Figures
          items={[
            ['Орг взносы', formatRubles(fees.entries)],
            ...(tickets ? [['Вошли по билету', tickets] as const] : []),
            ...(isClub && !allowsReentry(tournament.tournament_format) && !(reentries + addons) ? [] : sold),
            isClub ? ['Общий призовой', formatRubles(fees.total)] : ['Общий в RPS', formatRps(pool)],
          ]}
        />
      </Card>
      <Card title="Статистика фишек">
        <Figures
          items={[
            ['Всего фишек', formatNumber(chips)],
            ...(lists.playing.length ? ([['Средний стек', formatNumber(averageStack)]] as const) : []),
          ]}
        />
      </Card>
    </SimpleGrid>
  )
}

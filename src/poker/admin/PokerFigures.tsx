/*
 * Shows the totals of online poker in one row, put together from two queries that may arrive at
 * different times. It takes no props, so with `memo` a new render of the panel around it doesn't
 * render it again.
 */
import { Text } from '@mantine/core'
import { memo } from 'react'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import { useBalanceTotals, usePokerTotals } from './queries.ts'

/** The sums of all that is played, whatever tab is open. */
export const PokerFigures = memo(function PokerFigures() {
  const { data: totals } = usePokerTotals()
  const { data: balances } = useBalanceTotals()
  // Undefined until the totals arrive. That and 0 both leave the figure dimmed; from 1 on it takes
  // the warning colour.
  const stuck = totals?.stuck_hands
  return (
    <Figures
      isPlain
      items={[
        ['Кредиты', formatKnown(balances?.credits)],
        ['Столы', totals ? `${totals.active_tables}/${totals.tables}` : '—'],
        ['За столами', formatKnown(totals?.active_players)],
        ['Рук сегодня', formatKnown(totals?.hands_today)],
        ['Выиграно', formatKnown(balances?.won)],
        ['Проиграно', formatKnown(balances?.lost)],
        [
          'Застряло',
          <Text key="stuck" span inherit c={stuck ? 'warning' : 'dimmed'}>
            {formatKnown(stuck)}
          </Text>,
        ],
      ]}
    />
  )
})

import { Text } from '@mantine/core'
import { Figures } from '@/ui/Figures.tsx'
import { formatKnown } from '@/ui/format.ts'
import { usePokerTotals } from './queries.ts'

/** The sums that stand above all tabs. */
export function PokerFigures() {
  const { data: totals } = usePokerTotals()
  const stuck = totals?.stuck_hands
  return (
    <Figures
      isPlain
      items={[
        ['Кредиты', formatKnown(totals?.credits)],
        ['Столы', totals ? `${totals.active_tables}/${totals.tables}` : '—'],
        ['За столами', formatKnown(totals?.active_players)],
        ['Рук сегодня', formatKnown(totals?.hands_today)],
        ['Выиграно', formatKnown(totals?.won)],
        ['Проиграно', formatKnown(totals?.lost)],
        [
          'Застряло',
          <Text key="stuck" span inherit c={stuck ? 'warning' : 'dimmed'}>
            {formatKnown(stuck)}
          </Text>,
        ],
      ]}
    />
  )
}

/*
 * Shows one tournament's finances as two cards of labelled lines, one for players and one for
 * income. The amounts arrive ready in stats and pool; here they are formatted and put in order.
 * Both cards are drawn by Lines.
 */
import { SimpleGrid } from '@mantine/core'
import { formatRps } from '@/tournament/record/money.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatRubles } from '@/ui/text/format.ts'
import type { TournamentFinanceStats } from './tournament-finance.ts'

interface FinanceOverviewProps {
  stats: TournamentFinanceStats
  pool: number
  /**
   * Points for one rouble, used here just for the note under the income. The example there rounds
   * down: 0.3333 gives 333 points for 1000₽, not 333.3.
   */
  coefficient: number
}

/**
 * Shares its name with the component below, which works because TypeScript keeps types and values
 * apart.
 */
type Lines = readonly (readonly [label: string, value: string | number, color?: string])[]

export function FinanceOverview({ stats, pool, coefficient }: FinanceOverviewProps) {
  // The line for tickets is left out when there are none. Otherwise it shows a number of entries,
  // not roubles, among the sums around it.
  const { revenue } = stats
  return (
    <SimpleGrid cols={{ base: 1, md: 2 }}>
      <Card title="Статистика турнира">
        <Lines
          lines={[
            ['Всего игроков', stats.totalPlayers],
            ['Активные', stats.activePlayers, 'var(--live)'],
            ['Выбыли', stats.eliminatedPlayers, 'var(--mantine-color-danger-3)'],
            ['Всего реентри', stats.totalReentries],
            ['Всего аддонов', stats.totalAddons],
            ['Всего входов', stats.totalEntries],
            ['Средний чек', formatRubles(stats.averageSpending)],
          ]}
        />
      </Card>
      <Card title="Структура доходов">
        <Lines
          lines={[
            ['Вступительные', formatRubles(revenue.entries)],
            ...(stats.tickets ? ([['Входы по билетам (без денег)', stats.tickets]] as const) : []),
            ['Реентри', formatRubles(revenue.reentries)],
            ['Аддоны', formatRubles(revenue.addons)],
            ['Итого оборот', formatRubles(revenue.total)],
            ['RPS Пул', formatRps(pool)],
          ]}
        />
        <small>
          Коэффициент конвертации: {coefficient} (1000₽ = {Math.floor(1000 * coefficient)} RPS)
        </small>
      </Card>
    </SimpleGrid>
  )
}

/**
 * The label is also the React key, so it may not repeat within one list. A line without a color
 * keeps the inherited one.
 */
const Lines = ({ lines }: { lines: Lines }) => (
  <PlainTable>
    <tbody>
      {lines.map(([label, value, color]) => (
        <tr key={label}>
          <th scope="row">{label}:</th>
          <td data-figure style={{ color }}>
            {value}
          </td>
        </tr>
      ))}
    </tbody>
  </PlainTable>
)

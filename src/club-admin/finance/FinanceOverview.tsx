import { SimpleGrid } from '@mantine/core'
import type { revenueOf } from '@/tournament/record/money.ts'
import { formatRps } from '@/tournament/results/points.ts'
import { Card } from '@/ui/Card.tsx'
import { formatMoney } from '@/ui/format.ts'
import { PlainTable } from '@/ui/PlainTable.tsx'
import type { countField } from './tournament-finance.ts'

interface FinanceOverviewProps {
  field: ReturnType<typeof countField>
  revenue: ReturnType<typeof revenueOf>
  pool: number
  coefficient: number
}

type Lines = readonly (readonly [label: string, value: string | number, color?: string])[]

export function FinanceOverview({ field, revenue, pool, coefficient }: FinanceOverviewProps) {
  const { entries, playing, eliminated, reentries, additional_sets } = field
  return (
    <SimpleGrid cols={{ base: 1, md: 2 }}>
      <Card title="Статистика турнира">
        <Lines
          lines={[
            ['Всего игроков', entries],
            ['Активные', playing, 'var(--live)'],
            ['Выбыли', eliminated, 'var(--danger)'],
            ['Всего реентри', reentries],
            ['Всего аддонов', additional_sets],
            ['Всего входов', entries + reentries + additional_sets],
            ['Средний чек', formatMoney(entries ? Math.round(revenue.total / entries) : 0)],
          ]}
        />
      </Card>
      <Card title="Структура доходов">
        <Lines
          lines={[
            ['Вступительные', formatMoney(revenue.entries)],
            ['Реентри', formatMoney(revenue.reentries)],
            ['Аддоны', formatMoney(revenue.addons)],
            ['Итого оборот', formatMoney(revenue.total)],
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

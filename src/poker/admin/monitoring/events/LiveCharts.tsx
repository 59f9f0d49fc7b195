/*
 * Draws two charts side by side from one list of samples: an area for the players online and a
 * line for the chips in play. Both spread the same options, so they share the time axis, the
 * height and the number format, and differ in series, colour and axis width.
 */
import { AreaChart, LineChart } from '@mantine/charts'
import { SimpleGrid } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { Sample } from './queries.ts'

/** A module of its own: the figures needn't wait for the charts' library. */
export default function LiveCharts({ samples }: { samples: Sample[] }) {
  // `as const` keeps 'linear' and 'preserveStartEnd' as literal types; widened to `string` they
  // would not fit the props of the charts.
  const shared = {
    h: useScreen('phone') ? 130 : 200,
    data: samples,
    dataKey: 'time',
    curveType: 'linear',
    withDots: false,
    valueFormatter: formatNumber,
    xAxisProps: { interval: 'preserveStartEnd' },
  } as const
  return (
    <SimpleGrid cols={{ base: 1, md: 2 }} spacing="md">
      <Card title="Игроки онлайн">
        <AreaChart
          {...shared}
          series={[{ name: 'players', label: 'Игроки', color: 'var(--accent)' }]}
          yAxisProps={{ allowDecimals: false, width: 40 }}
        />
      </Card>
      <Card title="Общий банк">
        <LineChart
          {...shared}
          series={[{ name: 'pot', label: 'Фишки в игре', color: 'var(--warning)' }]}
          yAxisProps={{ allowDecimals: false, width: 60 }}
        />
      </Card>
    </SimpleGrid>
  )
}

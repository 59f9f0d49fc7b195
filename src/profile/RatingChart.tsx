import '@mantine/charts/styles.css'
import { AreaChart } from '@mantine/charts'
import { formatNumber } from '@/ui/format.ts'

interface RatingChartProps {
  points: { label: string; rating: number }[]
  /** What the tooltip calls the value. */
  unit: string
}

const MARGIN = 20

/** How a rating has moved. It loads the chart library: import it lazily. */
export default function RatingChart({ points, unit }: RatingChartProps) {
  const ratings = points.map(({ rating }) => rating)
  const range: [number, number] = [Math.min(...ratings) - MARGIN, Math.max(...ratings) + MARGIN]
  return (
    <AreaChart
      h={220}
      data={points}
      dataKey="label"
      series={[{ name: 'rating', label: unit, color: 'var(--accent)' }]}
      curveType="linear"
      withDots={points.length <= 15}
      withYAxis={false}
      valueFormatter={formatNumber}
      xAxisProps={{ interval: 'preserveStartEnd' }}
      yAxisProps={{ domain: range }}
    />
  )
}

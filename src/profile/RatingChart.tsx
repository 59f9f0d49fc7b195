import { AreaChart } from '@mantine/charts'
import { formatNumber } from '@/ui/format.ts'

interface RatingChartProps {
  points: { label: string; rating: number }[]
  /** What the tooltip calls the value. */
  unit: string
  /** Only the line, for a glance. */
  isLow?: boolean
}

const MARGIN = 20

/** How a rating has moved. It loads the chart library: import it lazily. */
export default function RatingChart({ points, unit, isLow }: RatingChartProps) {
  const ratings = points.map(({ rating }) => rating)
  const range: [number, number] = [Math.min(...ratings) - MARGIN, Math.max(...ratings) + MARGIN]
  return (
    <AreaChart
      h={isLow ? 120 : 220}
      data={points}
      dataKey="label"
      series={[{ name: 'rating', label: unit, color: 'var(--accent)' }]}
      curveType={isLow ? 'monotone' : 'linear'}
      withDots={!isLow && points.length <= 15}
      withXAxis={!isLow}
      withYAxis={false}
      gridAxis={isLow ? 'none' : 'x'}
      valueFormatter={formatNumber}
      xAxisProps={{ interval: 'preserveStartEnd' }}
      yAxisProps={{ domain: range }}
    />
  )
}

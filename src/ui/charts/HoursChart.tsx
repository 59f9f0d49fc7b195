import { BarChart } from '@mantine/charts'
import { ChartPlace } from './ChartPlace.tsx'

const HEIGHT = 190

interface HoursChartProps {
  /** One for each part of the day, from midnight on. */
  counts: readonly number[]
  /** What is counted. */
  label: string
}

/** How busy the hours of a day are. Charts load their library: import them lazily. */
export const HoursChart = ({ counts, label }: HoursChartProps) => (
  <ChartPlace height={HEIGHT}>
    <BarChart
      h={HEIGHT}
      data={counts.map((count, index) => ({ hour: `${(index * 24) / counts.length}:00`, count }))}
      dataKey="hour"
      series={[{ name: 'count', label, color: 'var(--accent)' }]}
      yAxisProps={{ allowDecimals: false, width: 32 }}
      // Every third one is named.
      xAxisProps={{ interval: 2 }}
    />
  </ChartPlace>
)

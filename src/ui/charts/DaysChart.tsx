import { AreaChart } from '@mantine/charts'
import { ChartPlace } from './ChartPlace.tsx'

const HEIGHT = 220

interface DaysChartProps<Day> {
  days: Day[]
  /** The column with what stands below each day. */
  dayKey: keyof Day & string
  series: { name: keyof Day & string; label: string; color: string }[]
}

/** How counts changed from day to day. Charts load their library: import them lazily. */
export const DaysChart = <Day extends Record<string, string | number>>(props: DaysChartProps<Day>) => (
  <ChartPlace height={HEIGHT}>
    <AreaChart
      h={HEIGHT}
      data={props.days}
      dataKey={props.dayKey}
      series={props.series}
      curveType="linear"
      withDots={props.days.length < 10}
      withLegend
      // The keyboard goes through its days. The library's types don't know that it can be named.
      areaChartProps={{ 'aria-label': props.series.map(({ label }) => label).join(', ') } as object}
      xAxisProps={{ interval: 'preserveStartEnd' }}
      yAxisProps={{ allowDecimals: false, width: 32 }}
    />
  </ChartPlace>
)

import { Skeleton } from '@mantine/core'
import { ChartRow } from './ChartRow.tsx'

/** The place that a row of charts will take, so that what stands below it doesn't move. */
export const WaitingCharts = () => (
  <ChartRow>
    <Skeleton height="18.5rem" radius="lg" />
    <Skeleton height="18.5rem" radius="lg" />
  </ChartRow>
)

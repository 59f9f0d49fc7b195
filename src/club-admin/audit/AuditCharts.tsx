/*
 * Draws the audit log's two charts: events and players per day as two series, and the categories'
 * shares as a ring. The figures come ready from the parent, so nothing is counted here.
 */
import { ChartRow } from '@/ui/charts/ChartRow.tsx'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { AuditDay } from './audit-log.ts'

interface AuditChartsProps {
  days: AuditDay[]
  /**
   * The log leaves out categories with a count of 0, so there may be fewer parts than categories,
   * or none.
   */
  categories: { label: string; count: number; color: string }[]
}

/** A module of its own: the log needn't wait for the charts' library. */
const AuditCharts = ({ days, categories }: AuditChartsProps) => (
  <ChartRow>
    <Card title="Активность по дням">
      <DaysChart
        days={days}
        dayKey="date"
        series={[
          { name: 'events', label: 'Все события', color: 'var(--accent)' },
          { name: 'players', label: 'Игроки', color: '#60a5fa' },
        ]}
      />
    </Card>
    <Card title="Категории">
      <ShareRing
        parts={categories.map(({ label, count, color }) => ({ name: label, value: count, color }))}
      />
    </Card>
  </ChartRow>
)

export default AuditCharts

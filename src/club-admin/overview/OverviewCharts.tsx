/*
 * Draws two cards from a club's counts: activity over seven days, and the share of tournaments by
 * status. It reads no data itself and only reshapes the figures it is given. The days are reckoned
 * from the backend's time and matched with the daily counts by position, while countByStatus
 * supplies the ring's parts.
 */
import dayjs from 'dayjs'
import { backendNow } from '@/core/backend/backend-time.ts'
import { ChartRow } from '@/ui/charts/ChartRow.tsx'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { type ClubCounts, countByStatus, startsOfDays } from './figures.ts'

const CLUB_DASHBOARD_COLORS = ['var(--accent)', 'var(--live)', '#60a5fa', 'var(--warning)'] as const

/** A module of its own: the figures needn't wait for the charts' library. */
export default function OverviewCharts({ figures }: { figures: ClubCounts }) {
  // Both sides run from the oldest day to today, so index 6 is today; a day without a count is
  // drawn as 0.
  const week = startsOfDays(new Date(backendNow())).map((day, index) => ({
    day: dayjs(day).format('dd'),
    results: figures.results_by_day[index] ?? 0,
    tournaments: figures.finished_by_day[index] ?? 0,
  }))
  // Colours go by place after the empty kinds are dropped: with nothing finished, the running ones
  // get the first colour.
  const statuses = countByStatus(figures).map((status, index) => ({
    ...status,
    color: CLUB_DASHBOARD_COLORS[index] ?? 'var(--text-quiet)',
  }))
  return (
    <ChartRow>
      <Card title="Активность за неделю">
        <DaysChart
          days={week}
          dayKey="day"
          series={[
            { name: 'results', label: 'Результаты', color: CLUB_DASHBOARD_COLORS[0] },
            { name: 'tournaments', label: 'Турниры', color: CLUB_DASHBOARD_COLORS[1] },
          ]}
        />
      </Card>
      <Card title="Статус турниров">
        <ShareRing parts={statuses} label={`${figures.tournaments} всего`} />
      </Card>
    </ChartRow>
  )
}

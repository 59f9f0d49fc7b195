/*
 * Draws two chart cards from figures handed in as a prop: entries and new players per day, and the
 * shares of four kinds of content. Nothing is fetched here, and a figure that is missing counts as
 * 0.
 */
import dayjs from 'dayjs'
import { ChartRow } from '@/ui/charts/ChartRow.tsx'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { SiteFigures } from './queries.ts'

/**
 * Matched by position to the four parts of the ring, so a fifth part needs a fifth colour.
 */
const DASHBOARD_DONUT_COLORS = [
  'hsl(199 89% 48%)',
  'hsl(142 71% 45%)',
  'hsl(45 93% 47%)',
  'hsl(280 67% 55%)',
] as const

/** A module of its own: the figures needn't wait for the charts' library. */
export default function DashboardCharts({ figures }: { figures: SiteFigures }) {
  const entries = figures.entries_by_day ?? []
  // The last count belongs to today by the device's clock: of 7 counts, index 0 is dated 6 days
  // back and index 6 is dated 0 days back. Players are paired with entries by index, so both lists
  // have to cover the same days.
  const week = entries.map((count, index) => ({
    day: dayjs()
      .subtract(entries.length - 1 - index, 'day')
      .format('dd'),
    entries: count,
    players: figures.players_by_day?.[index] ?? 0,
  }))
  const [blue, green, amber, violet] = DASHBOARD_DONUT_COLORS
  const parts = [
    { name: 'Контент', value: figures.active_texts ?? 0, color: blue },
    { name: 'Турниры', value: figures.tournaments ?? 0, color: green },
    { name: 'Игроки', value: figures.players ?? 0, color: amber },
    { name: 'Галерея', value: figures.pictures ?? 0, color: violet },
  ]
  return (
    <ChartRow>
      <Card title="Активность за неделю">
        <DaysChart
          days={week}
          dayKey="day"
          series={[
            { name: 'entries', label: 'Записи на турниры', color: 'var(--accent)' },
            { name: 'players', label: 'Новые игроки', color: 'var(--live)' },
          ]}
        />
      </Card>
      <Card title="Распределение">
        <ShareRing isWhole parts={parts} />
      </Card>
    </ChartRow>
  )
}

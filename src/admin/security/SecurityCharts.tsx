/*
 * Draws two charts for the security tab: a timeline made of random sample numbers, announced as
 * such by a notice, and a ring whose parts are counted from the loaded data.
 */
import { useState } from 'react'
import { ChartRow } from '@/ui/charts/ChartRow.tsx'
import { DaysChart } from '@/ui/charts/DaysChart.tsx'
import { ShareRing } from '@/ui/charts/ShareRing.tsx'
import { SampleNotice } from '@/ui/feedback/SampleNotice.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { wholeBetween } from '../demonstrations/chance.ts'
import type { SecurityData } from './security.ts'

/**
 * The order matters: the colours are unpacked by position into green, amber, red and blue below.
 */
const SECURITY_CHART_COLORS = [
  'hsl(142 71% 45%)',
  'hsl(45 93% 47%)',
  'hsl(0 84% 60%)',
  'hsl(199 89% 48%)',
] as const

/**
 * Twelve points two hours apart, from 0:00 for index 0 to 22:00 for index 11.
 */
const sampleTimeline = () =>
  Array.from({ length: 12 }, (_, index) => ({
    hour: `${index * 2}:00`,
    entries: wholeBetween(2, 6),
    failures: wholeBetween(0, 2),
    refusals: wholeBetween(0, 1),
  }))

/** A module of its own: the figures needn't wait for the charts' library. */
export default function SecurityCharts({ data }: { data: SecurityData }) {
  // The function itself is passed, so React calls it for the first render and keeps the result.
  // Called in the body instead, it would draw a new random day at every reload of the data.
  const [timeline] = useState(sampleTimeline)
  // Unreachable tables fall into neither count, so the ring leaves them out.
  const count = (access: string) => data.tables.filter((table) => table.access === access).length
  const [green, amber, red, blue] = SECURITY_CHART_COLORS
  return (
    <ChartRow>
      <Card title="Таймлайн событий">
        <SampleNotice>Так выглядел бы обычный день: события по часам система не записывает.</SampleNotice>
        <DaysChart
          days={timeline}
          dayKey="hour"
          series={[
            { name: 'entries', label: 'входы', color: 'var(--accent)' },
            { name: 'failures', label: 'ошибки', color: 'var(--danger)' },
            { name: 'refusals', label: 'отказы', color: 'var(--text-quiet)' },
          ]}
        />
      </Card>
      <Card title="Типы событий">
        <ShareRing
          isWhole
          parts={[
            { name: 'Успешные входы', value: data.session ? 1 : 0, color: green },
            { name: 'Доступные таблицы', value: count('open'), color: amber },
            { name: 'Заблокированные', value: count('refused'), color: red },
            { name: 'Админ действия', value: data.adminActions, color: blue },
          ]}
        />
      </Card>
    </ChartRow>
  )
}

/*
 * Shows a club's activity in a chosen period: figures and charts on top, then the entries,
 * narrowed by category and text. The period drives both queries, while category and text reach
 * only the log, so the totals and the counts on the filters stay put while somebody filters. Both
 * queries start together, but the list is drawn only inside the answer of the figures, whose total
 * and category counts the filters need.
 */
import { Stack, Text } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { Suspense, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { plainText } from '@/ui/lists/search.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import type { ClubPanel } from '../panel.ts'
import { AuditDays } from './AuditDays.tsx'
import {
  AUDIT_PERIODS,
  type AuditCategory,
  type AuditFigures,
  type AuditPeriod,
  listDays,
} from './audit-log.ts'
import { AUDIT_CATEGORIES } from './categories.ts'
import { useAuditFigures, useAuditLog } from './queries.ts'

/**
 * Drawn under the `Suspense` in `Activity`, which shows waiting charts until the module has
 * arrived.
 */
const AuditCharts = lazyPart(() => import('./AuditCharts.tsx'))

/**
 * Russian plural forms for one, few and many: 1 запись, 2 записи, 5 записей.
 */
const ENTRIES = ['запись', 'записи', 'записей'] as const
/**
 * The genitive that follows «из»: из 1 записи, из 2 записей, из 5 записей.
 */
const OF_ENTRIES = ['записи', 'записей', 'записей'] as const
/**
 * The text goes into the log's query key, so without this pause each keystroke could ask the
 * backend anew.
 */
const TYPING_MS = 250

/**
 * Walks the fixed table and not the counts that were read, so the filters keep their order and a
 * category without entries still appears, with 0.
 */
const categoriesOf = ({ categories }: AuditFigures) =>
  Object.entries(AUDIT_CATEGORIES).map(([key, { label, color }]) => {
    // `Object.entries` gives its keys as plain strings; the table's own type guarantees that they
    // are categories.
    const value = key as AuditCategory
    return { value, label, color, count: categories?.[value] ?? 0 }
  })

/** What has happened in the club, by day. */
export default function ClubAuditLog({ clubId }: ClubPanel) {
  const [period, setPeriod] = useState<AuditPeriod>('30d')
  const [category, setCategory] = useState<AuditCategory | 'all'>('all')
  const [typed, setTyped] = useState('')
  // The text is made plain before the wait, so a change that `plainText` evens out leaves the
  // sought value as it was and starts no new search.
  const [sought] = useDebouncedValue(plainText(typed), TYPING_MS)
  const figures = useAuditFigures(clubId, period)
  const log = useAuditLog(clubId, { period, category, sought })
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Аудит-лог"
        caption={figures.data && `${counted(figures.data.total, ENTRIES)} за период`}
      >
        <Choices label="Период" options={AUDIT_PERIODS} value={period} onChange={setPeriod} />
      </SectionHeading>
      <QueryState query={figures} waiting={<WaitingState text="Загрузка аудит-лога…" />}>
        {(read) => (
          <>
            <Activity figures={read} period={period} />
            <Stack gap="sm">
              <SearchField
                label="Поиск по действиям и участникам"
                placeholder="Поиск по действиям и участникам…"
                value={typed}
                onChange={setTyped}
              />
              <Choices<AuditCategory | 'all'>
                label="Категория"
                options={[{ value: 'all', label: 'Все', count: read.total }, ...categoriesOf(read)]}
                value={category}
                onChange={setCategory}
              />
            </Stack>
            <QueryState
              query={log}
              isEmpty={({ found }) => !found}
              empty={
                <EmptyState
                  title="Нет записей за выбранный период"
                  text="Попробуйте увеличить диапазон дат"
                />
              }
            >
              {({ entries, found }) => (
                <>
                  <AuditDays entries={entries} />
                  {found > entries.length && (
                    <Text c="dimmed" ta="center">
                      Показано {entries.length} из {counted(found, OF_ENTRIES)}
                    </Text>
                  )}
                </>
              )}
            </QueryState>
          </>
        )}
      </QueryState>
    </Stack>
  )
}

function Activity({ figures, period }: { figures: AuditFigures; period: AuditPeriod }) {
  // The average is taken over days on which something happened, not over the whole period: 45
  // events on 10 active days give 4.5, shown as 5. The divisor is at least 1, so an empty period
  // gives 0 and not NaN.
  const { total, actors, active_days } = figures
  // Ends with today by the backend's clock, and has at most 30 days, also for the longer periods.
  const days = listDays(figures, period, new Date(backendNow()))
  // The list ends with yesterday and today, and the shortest period has 7 days, so both are there.
  // With 2 events yesterday and 5 today the trend is 3, drawn with an arrow up; equal days give 0
  // and no arrow.
  const [yesterday = 0, today = 0] = days.slice(-2).map(({ events }) => events)
  const trend = today - yesterday
  return (
    <>
      <Figures
        items={[
          ['Всего событий', formatNumber(total)],
          [
            'Сегодня',
            <>
              {formatNumber(today)}{' '}
              {trend !== 0 && (
                <small style={{ color: trend > 0 ? 'var(--live)' : 'var(--mantine-color-danger-3)' }}>
                  {trend > 0 ? '↑' : '↓'} {formatNumber(Math.abs(trend))}
                </small>
              )}
            </>,
          ],
          ['Участники', formatNumber(actors)],
          ['Среднее/день', formatNumber(Math.round(total / Math.max(1, active_days)))],
        ]}
      />
      <Suspense fallback={<WaitingCharts />}>
        <AuditCharts days={days} categories={categoriesOf(figures).filter(({ count }) => count > 0)} />
      </Suspense>
    </>
  )
}

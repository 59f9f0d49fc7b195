import { Stack, Text } from '@mantine/core'
import { lazy, Suspense, useMemo, useState } from 'react'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import type { ClubPanel } from '../panel.ts'
import { AuditDays } from './AuditDays.tsx'
import {
  AUDIT_PERIODS,
  type AuditCategory,
  type AuditEntry,
  type AuditPeriod,
  auditFigures,
  countDays,
  findEntries,
  inPeriod,
  MOST_SHOWN,
} from './audit-log.ts'
import { AUDIT_CATEGORIES } from './categories.ts'
import { useAuditLog } from './queries.ts'

const AuditCharts = lazy(() => import('./AuditCharts.tsx'))

const ENTRIES = ['запись', 'записи', 'записей'] as const

/** What has happened in the club, by day. */
export default function ClubAuditLog({ clubId }: ClubPanel) {
  const [period, setPeriod] = useState<AuditPeriod>('30d')
  const log = useAuditLog(clubId, period)
  // Stays while another period is read.
  const [filter, setFilter] = useState<AuditFilter>({ category: 'all', sought: '' })
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Аудит-лог"
        caption={log.data && `${counted(inPeriod(log.data, period, new Date()).length, ENTRIES)} за период`}
      >
        <Choices label="Период" options={AUDIT_PERIODS} value={period} onChange={setPeriod} />
      </SectionHeading>
      <QueryState query={log} waiting={<WaitingState text="Загрузка аудит-лога…" />}>
        {(entries) => <AuditLog log={entries} period={period} filter={filter} onFilter={setFilter} />}
      </QueryState>
    </Stack>
  )
}

interface AuditFilter {
  category: AuditCategory | 'all'
  sought: string
}

interface AuditLogProps {
  log: AuditEntry[]
  period: AuditPeriod
  filter: AuditFilter
  onFilter: (filter: AuditFilter) => void
}

function AuditLog({ log, period, filter, onFilter }: AuditLogProps) {
  const { category, sought } = filter
  const { entries, days, figures, categories } = useMemo(() => {
    const now = new Date()
    const entries = inPeriod(log, period, now)
    const days = countDays(entries, period, now)
    const categories = Object.entries(AUDIT_CATEGORIES).map(([value, { label, color }]) => ({
      value: value as AuditCategory,
      label,
      color,
      count: entries.filter((entry) => entry.category === value).length,
    }))
    return { entries, days, figures: auditFigures(entries, now), categories }
  }, [log, period])
  const found = useMemo(() => findEntries(entries, category, sought), [entries, category, sought])
  const { trend } = figures
  return (
    <>
      <Figures
        items={[
          ['Всего событий', formatNumber(figures.total)],
          [
            'Сегодня',
            <>
              {formatNumber(figures.today)}{' '}
              {trend !== 0 && (
                <small style={{ color: trend > 0 ? 'var(--live)' : 'var(--mantine-color-danger-3)' }}>
                  {trend > 0 ? '↑' : '↓'} {formatNumber(Math.abs(trend))}
                </small>
              )}
            </>,
          ],
          ['Участники', formatNumber(figures.actors)],
          ['Среднее/день', formatNumber(figures.perDay)],
        ]}
      />
      {entries.length > 0 && (
        <Suspense fallback={<WaitingCharts />}>
          <AuditCharts days={days} categories={categories} />
        </Suspense>
      )}
      <Stack gap="sm">
        <SearchField
          label="Поиск по действиям и участникам"
          placeholder="Поиск по действиям и участникам…"
          value={sought}
          onChange={(text) => onFilter({ category, sought: text })}
        />
        <Choices<AuditCategory | 'all'>
          label="Категория"
          options={[{ value: 'all', label: 'Все', count: entries.length }, ...categories]}
          value={category}
          onChange={(next) => onFilter({ category: next, sought })}
        />
      </Stack>
      {found.length ? (
        <AuditDays entries={found} />
      ) : (
        <EmptyState title="Нет записей за выбранный период" text="Попробуйте увеличить диапазон дат" />
      )}
      {found.length > MOST_SHOWN && (
        <Text c="dimmed" ta="center">
          Показано {MOST_SHOWN} из {formatNumber(found.length)}
        </Text>
      )}
    </>
  )
}

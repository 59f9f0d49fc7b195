import { Badge, Stack } from '@mantine/core'
import { Check, Clock, History } from 'lucide-react'
import { DataTable } from '@/ui/DataTable.tsx'
import type { Column } from '@/ui/data-table.ts'
import { formatDayTime, formatNumber } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { phaseColour } from '../phases.ts'
import { type ConsoleHandRow, useHands } from '../queries.ts'

const COLUMNS: Column<ConsoleHandRow>[] = [
  { id: 'number', heading: '#', value: ({ hand_number }) => hand_number, isMark: true },
  {
    id: 'table',
    heading: 'Стол',
    value: ({ table }) => [table?.name ?? 'Unknown', table?.tournament?.name].filter(Boolean).join(' • '),
  },
  {
    id: 'phase',
    heading: 'Фаза',
    value: ({ phase }) => phase,
    cell: ({ phase }) => (
      <Badge variant="light" color={phaseColour(phase)}>
        {phase}
      </Badge>
    ),
  },
  {
    id: 'pot',
    heading: 'Банк',
    value: ({ pot }) => pot,
    cell: ({ pot }) => formatNumber(pot),
    isFigure: true,
    isMain: true,
  },
  {
    id: 'time',
    heading: 'Время',
    value: ({ created_at }) => created_at,
    cell: ({ created_at }) => formatDayTime(created_at),
  },
  {
    id: 'state',
    heading: 'Статус',
    value: ({ completed_at }) => Boolean(completed_at),
    cell: ({ completed_at }) =>
      completed_at ? (
        <Badge variant="light" color="gray" leftSection={<Check size={14} aria-hidden />}>
          Завершена
        </Badge>
      ) : (
        <Badge color="live" leftSection={<Clock size={14} aria-hidden />}>
          В процессе
        </Badge>
      ),
  },
]

export default function HistoryTab() {
  const hands = useHands()
  return (
    <Stack gap="md">
      <SectionHeading title="История рук" caption="Последние 50 раздач на всех столах" />
      <DataTable
        label="История рук"
        rows={hands.data}
        query={hands}
        failed="Не удалось загрузить раздачи"
        columns={COLUMNS}
        empty={
          <EmptyState
            icon={History}
            title="Раздач ещё не было"
            text="Первая появится, когда начнётся игра."
          />
        }
      />
    </Stack>
  )
}

/*
 * Shows hands in two cards: those still open as a scrolling list of rows, and the completed ones
 * as a table. Both take rows that were already read and chosen elsewhere, so neither checks
 * whether a hand has ended. Each falls back on an empty state when there are no rows.
 */
import { ScrollArea } from '@mantine/core'
import { History, Timer } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatClockTime, formatNumber } from '@/ui/text/format.ts'
import { HandPhase } from '../../HandPhase.tsx'
import { type ConsoleHandRow, GONE_TABLE } from '../../queries.ts'
import { formatLength } from './hand-length.ts'

/**
 * An empty name counts as none, too, so the title and the table column have a text in either case.
 */
const tableName = ({ table }: ConsoleHandRow) => table?.name || GONE_TABLE

/**
 * Seats count from 0 in the row and from 1 on the screen: seat 0 reads 1, seat 5 reads 6. The
 * comparison with null matters, since a plain truth test would show seat 0 as a dash.
 */
const captionOf = ({ pot, current_player_seat: seat, started_at }: ConsoleHandRow) =>
  `Пот: ${formatNumber(pot)} · Seat: ${seat === null ? '-' : seat + 1} · ${formatClockTime(started_at)}`

export const OpenHands = ({ hands }: { hands: ConsoleHandRow[] }) => (
  <Card title={`Текущие раздачи (${hands.length})`}>
    {hands.length ? (
      <ScrollArea.Autosize mah="26rem">
        <RowList rows={hands}>
          {(hand) => (
            <Row
              key={hand.id}
              title={`#${hand.hand_number} ${tableName(hand)}`}
              caption={captionOf(hand)}
              figure={<HandPhase hand={hand} />}
            />
          )}
        </RowList>
      </ScrollArea.Autosize>
    ) : (
      <EmptyState icon={Timer} title="Нет активных раздач" text="Здесь появится каждая, пока она идёт." />
    )}
  </Card>
)

const COLUMNS: Column<ConsoleHandRow>[] = [
  { id: 'number', heading: '#', cell: ({ hand_number }) => `#${hand_number}` },
  { id: 'table', heading: 'Стол', cell: tableName },
  {
    id: 'pot',
    heading: 'Пот',
    // A void hand has no pot worth showing, so the word for cancelled takes the place of the sum.
    cell: ({ pot, is_void }) => (is_void ? 'отменена' : formatNumber(pot)),
    isFigure: true,
    isMain: true,
  },
  { id: 'length', heading: 'Длительность', cell: formatLength, isFigure: true },
  {
    id: 'completed',
    heading: 'Завершено',
    cell: ({ completed_at }) => formatClockTime(completed_at),
    isFigure: true,
  },
]

export const CompletedHands = ({ hands }: { hands: ConsoleHandRow[] }) => (
  <Card title="Последние завершённые раздачи">
    <DataTable
      label="Последние завершённые раздачи"
      rows={hands}
      columns={COLUMNS}
      empty={<EmptyState icon={History} title="Раздач ещё не было" />}
    />
  </Card>
)

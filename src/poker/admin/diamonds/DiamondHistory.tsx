import { Badge, Button, Stack, Text } from '@mantine/core'
import dayjs from 'dayjs'
import { Download, Gem } from 'lucide-react'
import { downloadCsv } from '@/core/files/csv.ts'
import { DataTable } from '@/ui/DataTable.tsx'
import type { Column } from '@/ui/data-table.ts'
import { formatNumber } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { SignedAmount } from '../SignedAmount.tsx'
import { CSV_COLUMNS, describeType, toCsvRow } from './movements.ts'
import { type DiamondMovement, MOST_MOVEMENTS, useMovements } from './queries.ts'

const COLUMNS: Column<DiamondMovement>[] = [
  {
    id: 'date',
    heading: 'Дата',
    isMark: true,
    cell: ({ created_at }) => dayjs(created_at).format('D MMM HH:mm'),
  },
  { id: 'player', heading: 'Игрок', cell: ({ player }) => player.name },
  {
    id: 'type',
    heading: 'Тип',
    cell: ({ transaction_type }) => {
      const { label, colour } = describeType(transaction_type)
      return (
        <Badge variant="light" color={colour}>
          {label}
        </Badge>
      )
    },
  },
  {
    id: 'amount',
    heading: 'Сумма',
    cell: ({ amount }) => <SignedAmount amount={amount} />,
    isFigure: true,
    isMain: true,
  },
  {
    id: 'balance',
    heading: 'Баланс',
    cell: ({ balance_after }) => formatNumber(balance_after),
    isFigure: true,
  },
  {
    id: 'description',
    heading: 'Описание',
    cell: ({ description }) => (
      <Text truncate maw="20rem" title={description ?? undefined}>
        {description || '-'}
      </Text>
    ),
  },
]

/** The latest movements of all wallets. */
export function DiamondHistory() {
  const movements = useMovements()
  const { data = [] } = movements
  const save = () =>
    downloadCsv(data.map(toCsvRow), CSV_COLUMNS, `diamond_transactions_${dayjs().format('YYYYMMDD')}`)
  return (
    <Stack gap="lg">
      <SectionHeading
        title="История транзакций"
        caption={data.length === MOST_MOVEMENTS && `Последние ${MOST_MOVEMENTS}`}
      >
        <Button
          variant="default"
          leftSection={<Download size={18} aria-hidden />}
          disabled={!data.length}
          onClick={save}
        >
          Экспорт CSV
        </Button>
      </SectionHeading>
      <DataTable
        label="Движения алмазов"
        rows={movements.data}
        query={movements}
        columns={COLUMNS}
        empty={
          <EmptyState
            icon={Gem}
            title="Движений ещё нет"
            text="Первое появится, когда кто-то купит алмазы."
          />
        }
      />
    </Stack>
  )
}

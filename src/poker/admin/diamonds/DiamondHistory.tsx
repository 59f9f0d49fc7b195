/*
 * Shows the diamond movements page by page, searchable by player, and exports them as CSV. The
 * search text comes from the address and steers both the table and the export. The table asks for
 * a single page, whereas the export reads all movements that match the search when the button is
 * pressed, so the file can hold far more rows than the screen.
 */
import { Badge, Button, Text } from '@mantine/core'
import dayjs from 'dayjs'
import { Download, Gem } from 'lucide-react'
import { downloadCsv } from '@/core/files/csv.ts'
import { useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatDateTime, formatNumber } from '@/ui/text/format.ts'
import { PAGE } from '../queries.ts'
import { SignedAmount } from '../SignedAmount.tsx'
import { CSV_COLUMNS, describeType, toCsvRow } from './movements.ts'
import { type DiamondMovement, readAllMovements, useMovements } from './queries.ts'

const COLUMNS: Column<DiamondMovement>[] = [
  {
    id: 'date',
    heading: 'Дата',
    isMark: true,
    cell: ({ created_at }) => formatDateTime(created_at),
  },
  { id: 'player', heading: 'Игрок', cell: ({ player }) => player.name },
  {
    id: 'type',
    heading: 'Тип',
    // Label and colour both come from `describeType`, so a type is named in one place and not in
    // this table.
    cell: ({ transaction_type }) => {
      const { label, colour } = describeType(transaction_type)
      return <Badge color={colour}>{label}</Badge>
    },
    saysItself: true,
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
    // The balance that was stored with the movement, not what the player has now.
    cell: ({ balance_after }) => formatNumber(balance_after),
    isFigure: true,
  },
  {
    id: 'description',
    heading: 'Описание',
    // A missing or empty description shows a dash. Long ones are cut off at 20rem, and the whole
    // text is in the tooltip.
    cell: ({ description }) => (
      <Text truncate maw="20rem" title={description ?? undefined}>
        {description || '-'}
      </Text>
    ),
  },
]

/** All movements of all wallets. */
export function DiamondHistory() {
  const search = useSearchInAddress()
  // Tied to the search, as another search gives other pages.
  const [page, turnTo] = usePage(search.sought)
  const query = useMovements(search.sought, page)
  // Nothing is loaded for the export before the press. The rows go through `toCsvRow` and must fit
  // `CSV_COLUMNS`, so these two are changed together. The file name ends with the day by the
  // browser's clock, as year, month and day without separators.
  const [save, isSaving] = useWrite(
    async () =>
      downloadCsv(
        (await readAllMovements(search.sought)).map(toCsvRow),
        CSV_COLUMNS,
        `diamond_transactions_${dayjs().format('YYYYMMDD')}`,
      ),
    { failed: 'Ошибка при экспорте' },
  )
  // The export button is disabled while `found` is unknown or 0, so no empty file is offered. An
  // empty table says something else after a search than when nothing has moved at all.
  return (
    <PagedList found={query.data?.found} size={PAGE} page={page} onPage={turnTo}>
      <SectionHeading title="История транзакций">
        <Button
          variant="default"
          leftSection={<Download size={18} aria-hidden />}
          disabled={!query.data?.found}
          loading={isSaving}
          onClick={save}
        >
          Экспорт CSV
        </Button>
      </SectionHeading>
      <SearchField
        label="Поиск игрока"
        placeholder="Поиск игрока..."
        value={search.typed}
        onChange={search.type}
      />
      <DataTable
        label="Движения алмазов"
        rows={query.data?.rows}
        query={query}
        columns={COLUMNS}
        empty={
          <EmptyState
            icon={Gem}
            title={search.sought ? 'Движений не найдено' : 'Движений ещё нет'}
            text={search.sought ? undefined : 'Первое появится, когда кто-то купит алмазы.'}
          />
        }
      />
    </PagedList>
  )
}

/*
 * Shows the log of credit changes with totals above it and saves it as CSV. The search, the type
 * and the page select what useCreditLog reads; the export takes the same search and type but no
 * page. The search text exists twice: typed fills the field, while sought is what the queries use.
 */
import { Badge, Button, Select, Text } from '@mantine/core'
import { Coins, Download } from 'lucide-react'
import { downloadCsv } from '@/core/files/csv.ts'
import { useChoiceInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatDayTime, formatKnown, formatNumber, formatSigned } from '@/ui/text/format.ts'
import { PAGE } from '../queries.ts'
import { SignedAmount } from '../SignedAmount.tsx'
import {
  CREDIT_TYPES,
  type CreditMovement,
  CSV_COLUMNS,
  readCsvRows,
  useCreditLog,
  useCreditTotals,
} from './credit-log.ts'
import { today } from './PokerDataExport.tsx'

/**
 * Types from CREDIT_TYPES get a light badge, coloured only if they add credits: 'win' is 'live',
 * 'loss' gray. An unlisted type is outlined and shows its stored name.
 */
function TypeBadge({ type }: { type: string }) {
  const known = CREDIT_TYPES.find(({ value }) => value === type)
  return (
    <Badge variant={known ? 'light' : 'outline'} color={known?.isGain ? 'live' : 'gray'}>
      {known?.label ?? type}
    </Badge>
  )
}

const COLUMNS: Column<CreditMovement>[] = [
  { id: 'time', heading: 'Время', isMark: true, cell: ({ created_at }) => formatDayTime(created_at) },
  { id: 'player', heading: 'Игрок', cell: ({ player_name }) => player_name },
  { id: 'type', heading: 'Тип', cell: ({ type }) => <TypeBadge type={type} /> },
  {
    id: 'amount',
    heading: 'Сумма',
    // A missing amount shows as 0.
    cell: ({ amount }) => <SignedAmount amount={amount ?? 0} />,
    isFigure: true,
    isMain: true,
  },
  { id: 'before', heading: 'До', cell: ({ balance_before }) => formatNumber(balance_before), isFigure: true },
  { id: 'after', heading: 'После', cell: ({ balance_after }) => formatNumber(balance_after), isFigure: true },
  {
    id: 'description',
    heading: 'Описание',
    // The cell cuts long text at 20rem, so the title carries the whole of it. A title takes
    // undefined but not null, hence the conversion.
    cell: ({ description }) => (
      <Text truncate maw="20rem" title={description ?? undefined}>
        {description}
      </Text>
    ),
  },
]

/**
 * The entry 'all' exists only for the choice and the address; it is no stored type. The rest use
 * the plural labels, while the badges use the singular ones.
 */
const FILTERS = [
  { value: 'all', label: 'Все типы' },
  ...CREDIT_TYPES.map(({ value, plural }) => ({ value, label: plural })),
]

/** Every change of somebody's play credits. */
export function CreditTransactionsHistory() {
  const { sought, typed, type: search } = useSearchInAddress()
  const [shown, show] = useChoiceInAddress('type', FILTERS)
  // The backend gets null where no type is chosen, since 'all' would be taken for the name of a
  // type.
  const type = shown === 'all' ? null : shown
  const [page, turnTo] = usePage(sought, type)
  // Its found is undefined until the first answer, and so is the number passed to PagedList.
  const log = useCreditLog(sought, type, page)
  // Takes neither search nor type, so the figures above the list stay the same while it is
  // filtered. The debited sum is negated for display: 250 is shown as -250. A missing sum counts
  // as 0, but until the totals are read a dash is shown.
  const { data: totals } = useCreditTotals()
  // Reads everything that fits anew instead of saving the rows on screen, which are one page at
  // most.
  const [save, isSaving] = useWrite(
    async () => downloadCsv(await readCsvRows(sought, type), CSV_COLUMNS, `transactions_${today()}`),
    { failed: 'Ошибка при экспорте' },
  )
  return (
    <PagedList found={log.data?.found} size={PAGE} page={page} onPage={turnTo}>
      <SectionHeading title="История транзакций" caption="Все операции с кредитами игроков">
        <Button
          variant="default"
          leftSection={<Download size={18} aria-hidden />}
          loading={isSaving}
          onClick={save}
        >
          Экспорт CSV
        </Button>
      </SectionHeading>
      <Figures
        isAboveList
        items={[
          ['Всего начислено', totals ? formatSigned(totals.credited ?? 0) : '—'],
          ['Всего списано', totals ? formatSigned(-(totals.debited ?? 0)) : '—'],
          ['Всего операций', formatKnown(totals?.movements)],
        ]}
      />
      <FieldRow least="16rem">
        <SearchField
          label="Поиск по журналу"
          placeholder="Поиск по игроку или описанию..."
          value={typed}
          onChange={search}
        />
        <Select
          aria-label="Тип операции"
          placeholder="Тип операции"
          allowDeselect={false}
          data={FILTERS}
          value={shown}
          onChange={(value) => value && show(value)}
        />
      </FieldRow>
      <DataTable
        label="Операции с кредитами"
        rows={log.data?.rows}
        query={log}
        columns={COLUMNS}
        empty={<EmptyState icon={Coins} title="Нет транзакций" />}
      />
    </PagedList>
  )
}

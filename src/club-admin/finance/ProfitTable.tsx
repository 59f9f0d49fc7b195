/*
 * Lists the period's tournaments with their income by source, a total row and the export buttons.
 * The rows come from the summary and go both to the table and into the report, so a file covers
 * the same tournaments as the screen. The total is shaped like a tournament row, which lets the
 * same columns draw it. Opening a row passes its id up to the caller.
 */
import { Stack } from '@mantine/core'
import { ReceiptText } from 'lucide-react'
import { formatCode } from '@/tournament/record/formats.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { counted, formatRubles, formatShortDate, TOURNAMENTS } from '@/ui/text/format.ts'
import { ExportButtons } from './ExportButtons.tsx'
import classes from './ProfitTable.module.css'
import type { FinanceReport } from './report.ts'
import type { FinanceSummary, TournamentFinanceRow } from './summary.ts'

/**
 * Builds a column of roubles from one getter, used for both the value and the cell. The result is
 * a plain object, so a column can spread it and replace parts.
 */
const money = (id: string, heading: string, value: (row: TournamentFinanceRow) => number) => ({
  id,
  heading,
  isFigure: true,
  value,
  // Zero is written as a dash, so that tournaments without such income stand out less.
  cell: (row: TournamentFinanceRow) => (value(row) ? formatRubles(value(row)) : '—'),
})

const COLUMNS: Column<TournamentFinanceRow>[] = [
  {
    id: 'name',
    heading: 'Турнир',
    value: ({ name }) => name,
    // An empty status hides the whole small line, date and format included. The total row relies
    // on this, having none of the three.
    cell: ({ name, status, date, format }) => (
      <div className={classes.name}>
        {name}
        {status && (
          <small>
            <TournamentStatusBadge status={status}>{TOURNAMENT_STATUS_LABELS[status]}</TournamentStatusBadge>{' '}
            {formatShortDate(date)}
            {format && ` · ${formatCode(format)}`}
          </small>
        )}
      </div>
    ),
  },
  { id: 'players', heading: 'Игроки', isFigure: true, value: ({ players }) => players },
  {
    ...money('buy-ins', 'Buy-ins', ({ buyInsRevenue }) => buyInsRevenue),
    // Must come after the spread to replace the cell from money: here a zero is written as an
    // amount, not a dash.
    cell: ({ buyInsRevenue }) => formatRubles(buyInsRevenue),
  },
  money('reentries', 'Реентри', ({ reentriesRevenue }) => reentriesRevenue),
  money('addons', 'Аддоны', ({ addonsRevenue }) => addonsRevenue),
  {
    id: 'revenue',
    heading: 'Оборот',
    isFigure: true,
    isMain: true,
    value: ({ totalRevenue }) => totalRevenue,
    cell: ({ totalRevenue }) => <strong>{formatRubles(totalRevenue)}</strong>,
  },
  {
    id: 'rps',
    heading: 'RPS',
    isFigure: true,
    value: ({ rpsPool }) => rpsPool,
    cell: ({ rpsPool }) => formatRps(rpsPool),
  },
]

/**
 * Added at the end only when the period has at least one ticket, so clubs without tickets don't
 * get a column of zeros.
 */
const TICKETS: Column<TournamentFinanceRow> = {
  id: 'tickets',
  heading: 'Билеты',
  isFigure: true,
  isHiddenOnPhone: true,
  value: ({ tickets }) => tickets,
}

/**
 * The summary's names need care: totalReentries and totalAddons are sums of money and go to the
 * revenue fields, while totalReentryCount and totalAddonCount are the numbers of sales. Swapped,
 * they would still compile, as all are numbers.
 */
const totalOf = (summary: FinanceSummary): TournamentFinanceRow => ({
  id: 'total',
  name: 'Итого',
  status: '',
  format: null,
  date: '',
  players: summary.totalPlayers,
  totalReentries: summary.totalReentryCount,
  totalAddons: summary.totalAddonCount,
  tickets: summary.totalTickets,
  buyInsRevenue: summary.totalBuyIns,
  reentriesRevenue: summary.totalReentries,
  addonsRevenue: summary.totalAddons,
  totalRevenue: summary.totalRevenue,
  rpsPool: summary.totalRPS,
})

interface ProfitTableProps {
  summary: FinanceSummary
  /** What a file says besides. */
  report: Pick<FinanceReport, 'clubName' | 'dateRange' | 'topSpenders'>
  /**
   * False while the top spenders for the current period are still on their way; it holds back the
   * export buttons, not the table.
   */
  isReady: boolean
  onOpen: (id: string) => void
}

/** What each tournament brought, with the ways to take the figures along. */
export function ProfitTable({ summary, report, isReady, onOpen }: ProfitTableProps) {
  // Also counted in the heading, so the caption gives the tournaments of the period, not all the
  // club has.
  const rows = summary.tournamentData
  return (
    <Stack gap="sm">
      <SectionHeading title="P&L по турнирам" caption={counted(rows.length, TOURNAMENTS)}>
        <ExportButtons report={{ ...report, tournaments: rows, summary }} isReady={isReady} />
      </SectionHeading>
      <DataTable
        label="P&L по турнирам"
        rows={rows}
        columns={summary.totalTickets ? [...COLUMNS, TICKETS] : COLUMNS}
        total={totalOf(summary)}
        onOpen={({ id }) => onOpen(id)}
        empty={<EmptyState icon={ReceiptText} title="Нет данных о турнирах" />}
      />
    </Stack>
  )
}

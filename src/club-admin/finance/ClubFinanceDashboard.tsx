/*
 * Shows a club's income for a chosen period as figures, charts, top spenders and a table of
 * tournaments. The outer component loads the club's whole tournament list and holds the period;
 * Finances narrows that list in memory and summarizes it, so a change of period needs no other
 * list. The top spenders are the exception: they come from a query of their own for the same span
 * and may arrive later than the rest. The summary feeds the figures, the charts and the table
 * alike, which keeps their totals in step.
 */
import { Stack, Text } from '@mantine/core'
import { Suspense, useMemo, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { usePointsPerRouble } from '@/tournament/record/points-rate.ts'
import { WaitingCharts } from '@/ui/charts/WaitingCharts.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, FOR_PLAYERS, formatNumber, formatRubles } from '@/ui/text/format.ts'
import { FirstTournament } from '../FirstTournament.tsx'
import type { ClubPanel } from '../panel.ts'
import { type ClubTournament, useClubTournamentList } from '../queries.ts'
import { ProfitTable } from './ProfitTable.tsx'
import { useTopSpenders } from './queries.ts'
import {
  daysOf,
  FINANCE_PERIOD_LABELS,
  type FinancePeriod,
  financeSpan,
  selectTournaments,
  summarizeFinance,
} from './summary.ts'
import { TopSpenders } from './TopSpenders.tsx'
import { TournamentFinanceDialog } from './TournamentFinanceDialog.tsx'

/**
 * The three Russian plural forms, in the order for 1, 2 and 5: 1 аддон, 2 аддона, 5 аддонов.
 */
const ADDONS = ['аддон', 'аддона', 'аддонов'] as const
/** Entries, not people: somebody who has played three tournaments counts three times. */
const REGISTRATIONS = ['регистрация', 'регистрации', 'регистраций'] as const

/**
 * Loaded apart from the dashboard, so it has to be rendered inside Suspense; the figures above it
 * show without waiting.
 */
const FinanceCharts = lazyPart(() => import('./FinanceCharts.tsx'))

/** What the club has taken in, and from whom. */
export default function ClubFinanceDashboard({ club, openTab }: ClubPanel) {
  // The query takes no period. A club without tournaments gets the FirstTournament prompt and,
  // below it, the same dashboard with an empty list.
  const list = useClubTournamentList(club.id)
  const [period, setPeriod] = useState<FinancePeriod>('all')
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Финансы клуба"
        caption="P&L анализ, метрики и эффективность турниров"
      />
      <Choices
        label="Период"
        options={Object.entries(FINANCE_PERIOD_LABELS).map(([value, label]) => ({
          value: value as FinancePeriod,
          label,
        }))}
        value={period}
        onChange={setPeriod}
      />
      <QueryState query={list}>
        {(tournaments) => (
          <>
            {!tournaments.length && <FirstTournament openTab={openTab} />}
            <Finances club={club} tournaments={tournaments} period={period} />
          </>
        )}
      </QueryState>
    </Stack>
  )
}

/**
 * The list is the club's whole one, not yet narrowed to the period: the count after «Всего» and
 * the dialog's lookup both need all of it.
 */
interface FinancesProps {
  club: ClubPanel['club']
  tournaments: ClubTournament[]
  period: FinancePeriod
}

function Finances({ club, tournaments, period }: FinancesProps) {
  // Shown as a caption beside the points pool. It is not handed to summarizeFinance, so the pool
  // in the summary doesn't depend on this value being passed along.
  const coefficient = usePointsPerRouble()
  // The span is kept between renders along with the summary, because it also goes into the
  // spenders' query. Built anew on each render, it would follow the moving clock and could ask for
  // a different span every time.
  const { span, summary } = useMemo(() => {
    // The backend's time is used, not the device's, so a wrong clock on the device doesn't shift
    // the period.
    const span = financeSpan(period, new Date(backendNow()))
    return { span, summary: summarizeFinance(selectTournaments(tournaments, span)) }
  }, [tournaments, period])
  // Until the first answer there is no data and the section of top spenders stays hidden. The
  // export buttons wait for this query as well, since the report includes the spenders; without
  // that a file could carry an empty list or the previous period's names.
  const spenders = useTopSpenders(club.id, span)
  const topSpenders = spenders.data ?? []
  // Holds a tournament's id, not the tournament itself. The row is looked up in the current list
  // on each render, so reloaded data reaches an open dialog; with no match the dialog gets
  // undefined.
  const dialog = useDialog<string>('finance')
  // The tournaments of the chosen period. With none of them the charts are left out, while the
  // figures and the table still appear.
  const rows = summary.tournamentData
  // Without a span there are no days to show: the line above the figures disappears, and the
  // report's date range is the period's label alone.
  const days = span && daysOf(span)
  return (
    <>
      {days && (
        <Text size="sm" c="dimmed">
          {days}
        </Text>
      )}
      <Figures
        hasTotal
        items={[
          [
            'Общий оборот',
            formatRubles(summary.totalRevenue),
            `Ср. ${formatRubles(summary.avgRevenue)}/турнир`,
          ],
          ['RPS Пул', formatRps(summary.totalRPS), `Коэфф: ${coefficient}`],
          ['Турниров', formatNumber(rows.length), `Всего: ${formatNumber(tournaments.length)}`],
          [
            'Всего входов',
            formatNumber(summary.totalEntries),
            [
              counted(summary.totalPlayers, REGISTRATIONS),
              summary.totalTickets > 0 && `${formatNumber(summary.totalTickets)} по билетам, без денег`,
            ]
              .filter(Boolean)
              .join(', '),
          ],
        ]}
      />
      <Figures
        items={[
          ['Средний чек', formatRubles(summary.avgPerPlayer), 'на игрока'],
          [
            'Реентри %',
            `${summary.reentryRate}%`,
            `${formatNumber(summary.totalReentryCount)} реентри на ${counted(summary.totalPlayers, FOR_PLAYERS)}`,
          ],
          [
            'Аддон %',
            `${summary.addonRate}%`,
            `${counted(summary.totalAddonCount, ADDONS)} на ${counted(summary.totalPlayers, FOR_PLAYERS)}`,
          ],
          ['Допродажи', `${summary.upsellPercent}%`, `${formatRubles(summary.upsellRevenue)} сверх buy-in`],
        ]}
      />
      {rows.length > 0 && (
        <Suspense fallback={<WaitingCharts />}>
          <FinanceCharts summary={summary} />
        </Suspense>
      )}
      {topSpenders.length > 0 && <TopSpenders spenders={topSpenders} totalRevenue={summary.totalRevenue} />}
      <ProfitTable
        summary={summary}
        report={{
          clubName: club.name || 'Club',
          dateRange: [FINANCE_PERIOD_LABELS[period], days].filter(Boolean).join(', '),
          topSpenders,
        }}
        // The spenders shown meanwhile are those of the period before.
        isReady={!spenders.isPending && !spenders.isPlaceholderData}
        onOpen={dialog.open}
      />
      <TournamentFinanceDialog
        tournament={tournaments.find(({ id }) => id === dialog.subject)}
        open={dialog.isOpen}
        onClose={dialog.close}
      />
    </>
  )
}

import dayjs from 'dayjs'
import { sum } from '@/core/sum.ts'
import { type FieldCounts, NO_ENTRIES, revenueOf } from '@/tournament/record/money.ts'
import { formatMonth, formatShortDate } from '@/ui/text/format.ts'
import { MONEY_COLORS } from './money-colors.ts'

export const FINANCE_PERIOD_LABELS = {
  today: 'Сегодня',
  yesterday: 'Вчера',
  '7d': '7 дней',
  '30d': 'Месяц',
  all: 'Все',
} as const

export type FinancePeriod = keyof typeof FINANCE_PERIOD_LABELS

/** Whole days of the viewer: how many ago the first was, and the last. */
const PERIOD_DAYS: Record<Exclude<FinancePeriod, 'all'>, readonly [first: number, last: number]> = {
  today: [0, 0],
  yesterday: [1, 1],
  '7d': [7, 0],
  '30d': [30, 0],
}

export interface Span {
  from: Date
  /** The first moment after it. */
  to: Date
}

/** Null for all times. */
export function financeSpan(period: FinancePeriod, now: Date): Span | null {
  if (period === 'all') return null
  const [first, last] = PERIOD_DAYS[period]
  const today = dayjs(now).startOf('day')
  return { from: today.subtract(first, 'day').toDate(), to: today.subtract(last - 1, 'day').toDate() }
}

/** «3 дек. – 2 янв.»: a month doesn't say by itself which days it means. */
export function daysOf({ from, to }: Span) {
  const days = [from, dayjs(to).subtract(1, 'day')].map((day) => formatShortDate(day.valueOf()))
  return [...new Set(days)].join(' – ')
}

export interface PaidTournament {
  id: string
  name: string
  status: string
  tournament_format: string | null
  /** Older ones may lack it. */
  start_time: string | null
  created_at: string
  counts: FieldCounts
}

const dateOf = ({ start_time, created_at }: PaidTournament) => start_time ?? created_at

const timeOf = (moment: string | null) => (moment ? Date.parse(moment) : Number.NEGATIVE_INFINITY)

/** Those of a span, the latest first; without a start they come last. */
export const selectTournaments = <T extends PaidTournament>(tournaments: readonly T[], span: Span | null) =>
  tournaments
    .filter((one) => {
      const at = timeOf(dateOf(one))
      return !span || (at >= span.from.getTime() && at < span.to.getTime())
    })
    .sort((a, b) => {
      const [startA, startB] = [timeOf(a.start_time), timeOf(b.start_time)]
      return startA === startB ? timeOf(b.created_at) - timeOf(a.created_at) : startB - startA
    })

/** What one tournament brought; money in roubles. */
export interface TournamentFinanceRow {
  id: string
  name: string
  status: string
  format: string | null
  date: string
  players: number
  /** Counts, not money. */
  totalReentries: number
  totalAddons: number
  /** Entries that tickets have paid for: they brought no money. */
  tickets: number
  buyInsRevenue: number
  reentriesRevenue: number
  addonsRevenue: number
  totalRevenue: number
  rpsPool: number
}

function toRow(tournament: PaidTournament): TournamentFinanceRow {
  const { id, name, status, tournament_format } = tournament
  // What was paid for a tournament that never took place goes back.
  const counts = status === 'cancelled' ? NO_ENTRIES : tournament.counts
  const revenue = revenueOf(counts)
  return {
    id,
    name,
    status,
    format: tournament_format,
    date: dateOf(tournament),
    players: counts.entries,
    totalReentries: counts.reentries,
    totalAddons: counts.additional_sets,
    tickets: counts.tickets,
    buyInsRevenue: revenue.entries,
    reentriesRevenue: revenue.reentries,
    addonsRevenue: revenue.addons,
    totalRevenue: revenue.total,
    rpsPool: counts.rps_pool,
  }
}

/** 0 where there is nothing to divide by. */
const ratio = (part: number, whole: number) => (whole ? Math.round(part / whole) : 0)

export const percentOf = (part: number, whole: number) => ratio(part * 100, whole)

/** One point a month; the newest month comes first, as in the list. */
function monthlySeries(rows: readonly TournamentFinanceRow[]) {
  const months = new Map<
    string,
    { month: string; revenue: number; tournaments: number; players: number; rps: number }
  >()
  for (const { date, totalRevenue, players, rpsPool } of rows) {
    const month = formatMonth(date)
    const before = months.get(month) ?? { month, revenue: 0, tournaments: 0, players: 0, rps: 0 }
    months.set(month, {
      month,
      revenue: before.revenue + totalRevenue,
      tournaments: before.tournaments + 1,
      players: before.players + players,
      rps: before.rps + rpsPool,
    })
  }
  return [...months.values()]
}

const MOST_BARS = 10
const LONGEST_NAME = 12

export const shorten = (name: string, longest: number) =>
  name.length > longest ? `${name.slice(0, longest)}…` : name

/** The latest tournaments, the oldest of them first. */
const tournamentSeries = (rows: readonly TournamentFinanceRow[]) =>
  rows
    .slice(0, MOST_BARS)
    .reverse()
    .map((row) => ({
      id: row.id,
      name: shorten(row.name, LONGEST_NAME),
      'Buy-in': row.buyInsRevenue,
      Реентри: row.reentriesRevenue,
      Аддоны: row.addonsRevenue,
    }))

/** The money of some tournaments, which stand in the order of the list. */
export function summarizeFinance(tournaments: readonly PaidTournament[]) {
  const rows = tournaments.map(toRow)
  const total = (figure: (row: TournamentFinanceRow) => number) => sum(rows.map(figure))
  const totalPlayers = total((row) => row.players)
  const totalReentryCount = total((row) => row.totalReentries)
  const totalAddonCount = total((row) => row.totalAddons)
  const totalReentries = total((row) => row.reentriesRevenue)
  const totalAddons = total((row) => row.addonsRevenue)
  const totalRevenue = total((row) => row.totalRevenue)
  const totalBuyIns = total((row) => row.buyInsRevenue)
  const upsellRevenue = totalReentries + totalAddons
  return {
    tournamentData: rows,
    totalRevenue,
    totalRPS: total((row) => row.rpsPool),
    totalPlayers,
    totalBuyIns,
    totalReentries,
    totalAddons,
    totalReentryCount,
    totalAddonCount,
    totalTickets: total((row) => row.tickets),
    totalEntries: totalPlayers + totalReentryCount + totalAddonCount,
    avgRevenue: ratio(totalRevenue, rows.filter(({ players }) => players).length),
    avgPerPlayer: ratio(totalRevenue, totalPlayers),
    reentryRate: percentOf(totalReentryCount, totalPlayers),
    addonRate: percentOf(totalAddonCount, totalPlayers),
    upsellRevenue,
    upsellPercent: percentOf(upsellRevenue, totalRevenue),
    revenueBreakdown: [
      { name: 'Вступительные', value: totalBuyIns, color: MONEY_COLORS.entries },
      { name: 'Реентри', value: totalReentries, color: MONEY_COLORS.reentries },
      { name: 'Аддоны', value: totalAddons, color: MONEY_COLORS.addons },
    ].filter(({ value }) => value > 0),
    chartData: monthlySeries(rows),
    barChartData: tournamentSeries(rows),
  }
}

export type FinanceSummary = ReturnType<typeof summarizeFinance>

import dayjs from 'dayjs'
import { formatNumber } from '@/ui/text/format.ts'
import type { FinanceSummary, TournamentFinanceRow } from './summary.ts'

/** What a file about the club's money is made of: the figures of the screen. */
export interface FinanceReport {
  clubName: string
  /** The chosen period in words. */
  dateRange: string
  /** The latest first. */
  tournaments: readonly TournamentFinanceRow[]
  summary: Omit<FinanceSummary, 'tournamentData'>
  topSpenders: readonly { nickname: string | null; total: number | null; tournaments: number | null }[]
}

/** A tournament ends as `completed` or `finished`, depending on who ended it. Other statuses are shown as stored. */
const REPORT_STATUS_LABELS: Record<string, string> = {
  completed: 'Завершён',
  finished: 'Завершён',
  running: 'Идёт',
  registration: 'Регистрация',
}

export const reportStatus = (status: string) => REPORT_STATUS_LABELS[status] ?? status

export const formatReportDate = (date: string | Date) =>
  dayjs(date).isValid() ? dayjs(date).format('DD.MM.YYYY HH:mm') : String(date)

export const fileNameOf = ({ clubName }: FinanceReport, extension: string, now: Date) =>
  `finance_${clubName}_${dayjs(now).format('YYYY-MM-DD')}.${extension}`

/** The figures above the table, with the names that the workbook and the document give them. */
export function keyFigures({ summary }: FinanceReport) {
  const money = (roubles: number) => formatNumber(roubles)
  return [
    { name: 'Общий оборот', short: 'Оборот', value: money(summary.totalRevenue), unit: '₽' },
    { name: 'RPS Пул', short: 'RPS Пул', value: money(Math.round(summary.totalRPS)), unit: '₽' },
    { name: 'Средний чек', short: 'Ср. чек', value: money(summary.avgPerPlayer), unit: '₽' },
    { name: '% Реентри', short: 'Реентри', value: `${summary.reentryRate}%` },
    { name: '% Аддонов', short: 'Аддоны', value: `${summary.addonRate}%` },
    { name: '% Допродаж', short: 'Допродажи', value: `${summary.upsellPercent}%` },
  ]
}

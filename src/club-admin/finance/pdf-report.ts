/*
 * Draws the finance report as a table on landscape A4 pages and returns the bytes. Everything is
 * placed by hand: a title, a line of key figures and a coloured header on the first page, then one
 * line for each tournament and a line of totals. The document keeps font, size and colours from
 * one call to the next, so each part sets its own before it draws.
 */
import { jsPDF } from 'jspdf'
import { formatNumber } from '@/ui/text/format.ts'
import { type FinanceReport, formatReportDate, keyFigures, reportStatus } from './report.ts'
import { shorten, type TournamentFinanceRow } from './summary.ts'

/** The document carries its fonts: those that every reader knows have no Russian letters. */
export interface ReportFonts {
  /**
   * The keys double as the style names under which the fonts are registered and chosen.
   */
  normal: Uint8Array
  bold: Uint8Array
}

const FONT = 'Roboto Condensed'
const LONGEST_NAME = 28

interface Column {
  title: string
  /** Millimetres. */
  width: number
  value: (row: TournamentFinanceRow) => string
}

const COLUMNS: Column[] = [
  { title: 'Турнир', width: 55, value: ({ name }) => shorten(name, LONGEST_NAME) },
  { title: 'Статус', width: 22, value: ({ status }) => reportStatus(status) },
  { title: 'Дата', width: 30, value: ({ date }) => formatReportDate(date) },
  { title: 'Игроки', width: 18, value: ({ players }) => String(players) },
  { title: 'Buy-ins', width: 22, value: ({ buyInsRevenue }) => formatNumber(buyInsRevenue) },
  { title: 'Реентри', width: 22, value: ({ reentriesRevenue }) => formatNumber(reentriesRevenue) },
  { title: 'Аддоны', width: 22, value: ({ addonsRevenue }) => formatNumber(addonsRevenue) },
  { title: 'Оборот', width: 28, value: ({ totalRevenue }) => formatNumber(totalRevenue) },
  { title: 'RPS', width: 22, value: ({ rpsPool }) => formatNumber(rpsPool) },
]

const TICKETS: Column = { title: 'Билеты', width: 18, value: ({ tickets }) => String(tickets) }

/** Places on the sheet in millimetres from its upper left corner. */
const LEFT = 14
const TITLE_SIZE = 16
/**
 * The bar reaches from 38 to 45, and its text stands on a baseline at 42.
 */
const HEADER = { top: 38, height: 7, text: 42 }
const FIRST_LINE = 48
const LINE = 5
/**
 * The last baseline a tournament may have. From 48 in steps of 5 the first page takes 28 lines (48
 * to 183); later pages, from 15, take 35 (15 to 185).
 */
const LAST_LINE = 185
const FIRST_LINE_OF_PAGE = 15

function addFont(doc: jsPDF, style: keyof ReportFonts, bytes: Uint8Array) {
  const file = `${style}.ttf`
  // The library takes a file as a text with one character for each byte.
  doc.addFileToVFS(file, Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
  doc.addFont(file, FONT, style)
}

/** The report on sheets of A4. */
export function buildPdf(report: FinanceReport, now: Date, fonts: ReportFonts): ArrayBuffer {
  const { clubName, dateRange, tournaments, summary } = report
  // `line` takes its widths from this list, so the texts given to it must follow the same order,
  // tickets included.
  const columns = summary.totalTickets ? [...COLUMNS, TICKETS] : COLUMNS
  const doc = new jsPDF({ orientation: 'landscape', format: 'a4' })
  addFont(doc, 'normal', fonts.normal)
  addFont(doc, 'bold', fonts.bold)
  doc.setFont(FONT, 'normal')

  // Each text begins one millimetre inside its column: the second column starts at 14 + 55, its
  // text at 70.
  const line = (texts: readonly string[], y: number) => {
    let x = LEFT
    for (const [index, text] of texts.entries()) {
      doc.text(text, x + 1, y)
      x += columns[index]?.width ?? 0
    }
  }
  const title = `Финансовый отчёт — ${clubName}`
  const room = doc.internal.pageSize.getWidth() - 2 * LEFT
  // The width has to be measured at full size first. A title twice as wide as the room is then set
  // at 8 instead of 16; a shorter one stays at 16, as the factor is capped at 1.
  doc.setFontSize(TITLE_SIZE)
  // A long name is smaller, not cut.
  doc.setFontSize(TITLE_SIZE * Math.min(1, room / doc.getTextWidth(title))).text(title, LEFT, 15)
  doc.setFontSize(9).setTextColor(130)
  doc.text(`Период: ${dateRange} | ${formatReportDate(now)}`, LEFT, 22)
  doc.setFontSize(10).setTextColor(0)
  const figures = keyFigures(report).map(({ short, value, unit = '' }) => `${short}: ${value}${unit}`)
  doc.text(figures.join('   |   '), LEFT, 32)

  doc.setFillColor(26, 26, 46)
  doc.rect(LEFT, HEADER.top, room, HEADER.height, 'F')
  doc.setFontSize(8).setTextColor(255)
  line(
    columns.map(({ title }) => title),
    HEADER.text,
  )

  doc.setFontSize(7.5).setTextColor(0)
  let y = FIRST_LINE
  for (const row of tournaments) {
    // Checked before a line is drawn, so a page is added only when another tournament needs it.
    if (y > LAST_LINE) {
      doc.addPage()
      y = FIRST_LINE_OF_PAGE
    }
    line(
      columns.map(({ value }) => value(row)),
      y,
    )
    y += LINE
  }

  const { totalPlayers, totalBuyIns, totalReentries, totalAddons, totalRevenue, totalRPS, totalTickets } =
    summary
  // In the order of the columns after the players, with tickets under the same condition as above.
  const totals = [
    totalBuyIns,
    totalReentries,
    totalAddons,
    totalRevenue,
    totalRPS,
    ...(totalTickets ? [totalTickets] : []),
  ]
  doc.setFontSize(8).setFont(FONT, 'bold')
  // Needs no page check: `y` is at most 190 here, so the totals stand at 192 or higher up on a
  // page 210 high.
  line(['ИТОГО', '', '', String(totalPlayers), ...totals.map(formatNumber)], y + 2)
  return doc.output('arraybuffer')
}

/*
 * Turns the finance report into an Excel workbook and saves it. A list of columns describes width,
 * heading, cell and total together, and the main sheet is laid out from it; a second sheet lists
 * the top spenders if there are some. Amounts are written as numbers with a display format, so
 * that they can be calculated with. What the library leaves out is patched into the XML of the
 * file by a feature passed along with the sheets.
 */
import writeExcelFile, { type Cell, type Feature, type Row, type Sheet } from 'write-excel-file/universal'
import { backendNow } from '@/core/backend/backend-time.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { type FinanceReport, fileNameOf, formatReportDate, keyFigures, reportStatus } from './report.ts'
import type { TournamentFinanceRow } from './summary.ts'

const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const LINE = '#444444'
/**
 * The default for the workbook; headings and titles set their own size over it.
 */
const FONT = { fontFamily: 'Calibri', fontSize: 11 }

const GROUPED = '#,##0'
/**
 * A null amount becomes 0, so the cell stays a number.
 */
const grouped = (value: number | null) => ({ value: value ?? 0, format: GROUPED })

const heading = (value: string) => ({
  value,
  fontWeight: 'bold' as const,
  fontSize: 10,
  textColor: '#FFFFFF',
  backgroundColor: '#1a1a2e',
  align: 'center' as const,
  bottomBorderStyle: 'thin' as const,
  bottomBorderColor: LINE,
})

/**
 * Only numbers get the grouping format; the word «ИТОГО» and the empty text of columns without a
 * total are plain text with the same border.
 */
const total = (value: string | number) => ({
  value,
  ...(typeof value === 'number' && { format: GROUPED }),
  fontWeight: 'bold' as const,
  topBorderStyle: 'double' as const,
  topBorderColor: LINE,
})

/** A title that runs over the first eight columns. */
const acrossTop = (cell: object): Row => [{ ...cell, columnSpan: 8, align: 'left' }, ...Array(7).fill(null)]

/**
 * In points. It is also the default row height written into the sheet's XML, so a name of one line
 * is as high as its neighbours.
 */
const LINE_HEIGHT = 18
/**
 * In characters. Names are counted at 24 to a line, 4 fewer than the width, to leave room for wide
 * letters and breaks between words: 47 characters give 2 lines and a height of 36.
 */
const NAME_WIDTH = 28

/** A long name takes several lines instead of running under the next cell. */
const named = (value: string) => ({
  value,
  wrap: true,
  height: Math.ceil(value.length / (NAME_WIDTH - 4)) * LINE_HEIGHT,
})

interface Column {
  title: string
  width: number
  value: (row: TournamentFinanceRow) => Cell
  /** Below the tournaments; some columns have none. */
  total?: (summary: FinanceReport['summary']) => string | number
}

/**
 * The order is the order on the sheet, and the tests read cells by these positions. A new column
 * belongs at the end.
 */
const COLUMNS: Column[] = [
  { title: 'Турнир', width: NAME_WIDTH, value: ({ name }) => named(name), total: () => 'ИТОГО' },
  { title: 'Статус', width: 14, value: ({ status }) => reportStatus(status) },
  { title: 'Дата', width: 18, value: ({ date }) => formatReportDate(date) },
  { title: 'Игроки', width: 10, value: (row) => row.players, total: (all) => all.totalPlayers },
  { title: 'Реентри', width: 10, value: (row) => row.totalReentries },
  { title: 'Аддоны', width: 10, value: (row) => row.totalAddons },
  {
    title: 'Buy-ins (₽)',
    width: 14,
    value: (row) => grouped(row.buyInsRevenue),
    total: (all) => all.totalBuyIns,
  },
  {
    title: 'Реентри (₽)',
    width: 14,
    value: (row) => grouped(row.reentriesRevenue),
    // Money, although the name is the same as the count in a row: `totalReentries` of the summary
    // adds up `reentriesRevenue`. The column of counts above therefore has no total. `totalAddons`
    // differs in the same way.
    total: (all) => all.totalReentries,
  },
  {
    title: 'Аддоны (₽)',
    width: 14,
    value: (row) => grouped(row.addonsRevenue),
    total: (all) => all.totalAddons,
  },
  {
    title: 'Оборот (₽)',
    width: 16,
    value: (row) => grouped(row.totalRevenue),
    total: (all) => all.totalRevenue,
  },
  { title: 'RPS Пул (₽)', width: 14, value: (row) => grouped(row.rpsPool), total: (all) => all.totalRPS },
]

/** Behind the others, which people's own sheets count by their places. */
const TICKETS: Column = {
  title: 'По билетам',
  width: 12,
  value: (row) => row.tickets,
  total: (all) => all.totalTickets,
}

function profitSheet(report: FinanceReport, now: Date): Sheet<Blob> {
  const { clubName, dateRange, tournaments, summary } = report
  // Widths, headings, rows and totals are all mapped from this one list, which keeps them in line
  // when the tickets are added.
  const columns = summary.totalTickets ? [...COLUMNS, TICKETS] : COLUMNS
  // Six key figures follow four opening rows and a caption, so the headings stand at index 12 and
  // the first tournament at 13, counted from 0. A row added above the table shifts both.
  return {
    sheet: 'P&L Отчёт',
    orientation: 'landscape',
    columns: columns.map(({ width }) => ({ width })),
    data: [
      acrossTop({ value: `Финансовый отчёт — ${clubName}`, height: 24, fontSize: 14, fontWeight: 'bold' }),
      acrossTop({
        value: `Период: ${dateRange} | Сгенерирован: ${formatReportDate(now)}`,
        fontSize: 10,
        textColor: '#888888',
      }),
      [],
      [],
      [{ value: 'Ключевые показатели', fontWeight: 'bold', fontSize: 11 }],
      ...keyFigures(report).map(({ name, value, unit }) => [name, unit ? `${value} ${unit}` : value]),
      [],
      columns.map(({ title }) => heading(title)),
      ...tournaments.map((row) => columns.map(({ value }) => value(row))),
      columns.map((column) => total(column.total?.(summary) ?? '')),
    ],
  }
}

const spendersSheet = ({ topSpenders }: FinanceReport): Sheet<Blob> => ({
  sheet: 'Топ игроков',
  columns: [6, 28, 16, 12].map((width) => ({ width })),
  data: [
    ['#', 'Игрок', 'Оборот (₽)', 'Турниров'].map(heading),
    ...topSpenders.map(({ nickname, total, tournaments }, index) => [
      index + 1,
      named(nickname ?? ''),
      grouped(total),
      tournaments,
    ]),
  ],
})

/** What the library doesn't write: the height of rows, the fit to the width of the paper, the author and the date. */
const surroundings = (now: Date): Feature<Blob> => ({
  files: {
    transform: {
      'xl/worksheets/sheet{id}.xml': {
        // The places matter, as the format fixes the order of elements: `sheetFormatPr` goes
        // before `cols`, and `sheetPr` comes first inside `worksheet`. The last replacement
        // doesn't touch the `pageSetUpPr` just inserted, because its capital U differs. A
        // `fitToHeight` of 0 leaves the number of pages open.
        transform: (sheet) =>
          sheet
            .replace('<cols>', `<sheetFormatPr defaultRowHeight="${LINE_HEIGHT}" customHeight="1"/><cols>`)
            // As wide as the paper, however long.
            .replace(/(<worksheet[^>]*>)/, '$1<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>')
            .replace('<pageSetup ', '<pageSetup fitToHeight="0" '),
      },
      '[Content_Types].xml': {
        // The core properties need three things that name the same path: this content type, the
        // relationship below and the file itself.
        insert: () =>
          '<Override PartName="/docProps/core.xml" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>',
      },
      '_rels/.rels': {
        insert: () =>
          '<Relationship Id="rId-core-properties" Type="http://schemas.openxmlformats.org/package/2006/relationships/metadata/core-properties" Target="docProps/core.xml"/>',
      },
    },
    write: {
      // The platform's name goes into XML text, so `&` and `<` are written as character
      // references: `&` becomes `&#38;`.
      files: () => ({
        'docProps/core.xml': `<?xml version="1.0" encoding="UTF-8" standalone="yes"?><cp:coreProperties xmlns:cp="http://schemas.openxmlformats.org/package/2006/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"><dc:creator>${platformName().replace(/[&<]/g, (sign) => `&#${sign.charCodeAt(0)};`)}</dc:creator><dcterms:created xsi:type="dcterms:W3CDTF">${now.toISOString()}</dcterms:created></cp:coreProperties>`,
      }),
    },
  },
})

export function buildWorkbook(report: FinanceReport, now: Date): Promise<Blob> {
  // Without spenders the workbook has one sheet.
  const sheets = [profitSheet(report, now), ...(report.topSpenders.length ? [spendersSheet(report)] : [])]
  return writeExcelFile(sheets, { ...FONT, features: [surroundings(now)] }).toBlob()
}

/** The report as a workbook to go on counting with. */
export async function exportFinanceXlsx(report: FinanceReport) {
  // Taken once, so the file name, the period line and the creation date tell the same moment.
  const now = new Date(backendNow())
  saveFile(fileNameOf(report, 'xlsx', now), await buildWorkbook(report, now), TYPE)
}

/*
 * Builds real files from small reports and looks inside them: the workbook is read back cell by
 * cell, and the pages of the PDF are counted. The reports go through `summarizeFinance`, so the
 * way from counts to cells is tested as a whole.
 */
import { readFile } from 'node:fs/promises'
import readExcelFile from 'read-excel-file/node'
import { expect, it } from 'vitest'
import { NO_ENTRIES } from '@/tournament/record/money.ts'
import { buildWorkbook } from './export-xlsx.ts'
import { buildPdf } from './pdf-report.ts'
import { type FinanceReport, fileNameOf } from './report.ts'
import { summarizeFinance } from './summary.ts'

/**
 * Local time, as the files print local time too; the expected «15.01.2025 15:00» thus holds in any
 * time zone.
 */
const now = new Date(2025, 0, 15, 15)

/**
 * One entry for each name, paid with 12 345 or, if tickets are given, with no money. The pool is
 * 1851 in both cases.
 */
function reportOf(names: string[], statuses: string[] = [], tickets = 0): FinanceReport {
  const { tournamentData, ...summary } = summarizeFinance(
    names.map((name, index) => ({
      id: name,
      name,
      status: statuses[index] ?? 'finished',
      tournament_format: null,
      start_time: now.toISOString(),
      created_at: now.toISOString(),
      counts: { ...NO_ENTRIES, entries: 1, tickets, entry_money: tickets ? 0 : 12_345, rps_pool: 1851 },
    })),
  )
  return { clubName: 'Полночь', dateRange: 'Все', tournaments: tournamentData, summary, topSpenders: [] }
}

async function readWorkbook(report: FinanceReport) {
  const file = await buildWorkbook(report, now)
  return readExcelFile(Buffer.from(await file.arrayBuffer()))
}

it('gives a workbook with the figures of the screen, each where it is looked for', async () => {
  const long = 'Турнир с очень длинным названием из сорока букв'
  // The second name looks like a formula and must come back as text; the third status has no label
  // and must come back as stored.
  const report = reportOf([long, '=1+1', 'Пауза'], ['completed', 'running', 'paused'])
  const topSpenders = [{ nickname: 'Барон', total: 12_345, tournaments: 1 }]
  const [profit, spenders] = await readWorkbook({ ...report, topSpenders })
  const rows = profit?.data ?? []
  expect(profit?.sheet).toBe('P&L Отчёт')
  expect(rows[0]?.[0]).toBe('Финансовый отчёт — Полночь')
  expect(rows[6]?.slice(0, 2)).toEqual(['RPS Пул', expect.stringMatching(/^5\s553\s₽$/)])
  expect(rows[13]).toEqual([long, 'Завершён', '15.01.2025 15:00', 1, 0, 0, 12_345, 0, 0, 12_345, 1851])
  expect([rows[14]?.slice(0, 2), rows[15]?.[1]]).toEqual([['=1+1', 'Идёт'], 'paused'])
  // Three times 12 345 is 37 035, and three times 1851 is 5553. The nulls are columns without a
  // total.
  expect(rows[16]).toEqual(['ИТОГО', null, null, 3, null, null, 37_035, 0, 0, 37_035, 5553])
  expect(spenders?.data[1]).toEqual([1, 'Барон', 12_345, 1])

  const [withTickets] = await readWorkbook(reportOf(['Сателлит'], [], 1))
  // From the heading row down, the last two columns: tickets stand behind the pool and move
  // nothing else.
  expect(withTickets?.data.slice(12).map((row) => row.slice(10))).toEqual([
    ['RPS Пул (₽)', 'По билетам'],
    [1851, 1],
    [1851, 1],
  ])
})

it('writes a report of nothing, too', async () => {
  const sheets = await readWorkbook(reportOf([]))
  expect(sheets).toHaveLength(1)
  // With no tournaments the totals follow the headings directly.
  expect(sheets[0]?.data[13]?.slice(0, 4)).toEqual(['ИТОГО', null, null, 0])
  expect(fileNameOf(reportOf([]), 'xlsx', now)).toBe('finance_Полночь_2025-01-15.xlsx')
})

it('begins a new page of the document after 28 lines, and after 35 more', async () => {
  const folder = 'node_modules/@expo-google-fonts/roboto-condensed'
  const normal = await readFile(`${folder}/400Regular/RobotoCondensed_400Regular.ttf`)
  const bold = await readFile(`${folder}/700Bold/RobotoCondensed_700Bold.ttf`)
  const countPages = (lines: number) => {
    const report = reportOf(Array.from({ length: lines }, (_, index) => `Вечер ${index}`))
    const text = Buffer.from(buildPdf(report, now, { normal, bold })).toString('latin1')
    // Latin-1 gives one character for each byte, so binary parts do no harm. The `\b` keeps
    // `/Pages`, the node above the pages, from being counted.
    return text.match(/\/Type \/Page\b/g)?.length
  }
  // Both sides of each break: 28 lines fill the first page, and 28 + 35 = 63 fill the second.
  expect([0, 28, 29, 63, 64].map(countPages)).toEqual([1, 1, 2, 2, 3])
})

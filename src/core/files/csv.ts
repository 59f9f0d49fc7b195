import { saveFile } from '@/ui/copying/save-file.ts'

export type CsvRow = Record<string, string | number | null | undefined>

/** Programs read a text that begins so as a formula, and would run what a player calls himself. */
const FORMULA = /^[=+\-@\t\r]/

function toCell(value: CsvRow[string]): string {
  if (typeof value !== 'string') return String(value ?? '')
  const text = FORMULA.test(value) ? `'${value}` : value
  return /[",\n\r]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/** One line for the headings and one for each row. */
export const toCsv = (rows: readonly CsvRow[], columns: readonly string[]) =>
  [columns.join(','), ...rows.map((row) => columns.map((column) => toCell(row[column])).join(','))].join('\n')

/** The mark at the beginning tells spreadsheets how the letters are written. */
export const saveCsv = (name: string, text: string) =>
  saveFile(`${name}.csv`, `\uFEFF${text}`, 'text/csv;charset=utf-8;')

export const downloadCsv = (rows: readonly CsvRow[], columns: readonly string[], name: string) =>
  saveCsv(name, toCsv(rows, columns))

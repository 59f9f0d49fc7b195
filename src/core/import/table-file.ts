import { withoutUnseen } from '@/ui/text/unseen-signs.ts'
import { Refused } from '../writing/write.ts'
import { readPageTable } from './page-table.ts'

/** A line of a table that holds something. */
export interface TableLine {
  /** Its number as the spreadsheet shows it. */
  line: number
  cells: string[]
}

/**
 * How many of the columns that a room looks for are named in a line; none where one is missing that it can't do without.
 */
export type CountHeadings = (cells: readonly string[]) => number

/** «7,99912E+10»: a spreadsheet has shortened the number, and its last digits are lost. */
export const isShortened = (cell: string) => /^\d([.,]\d+)?e\+?\d+$/i.test(cell)

/** «8.9161234567E10»: some programs write long numbers so, with all their digits. */
const WITH_EXPONENT = /^\d[.,]\d{7,}e\+?\d\d?$/i

/** A dash, and what a formula gives that has found nothing. */
const NOTHING =
  /^([-–—−]+|#(Н\/Д|N\/A|(ССЫЛКА|ДЕЛ\/0|ЗНАЧ|ПУСТО|ЧИСЛО|ПЕРЕНОС|REF|DIV\/0|VALUE|NULL|NUM|SPILL)!|(ИМЯ|NAME)\?))$/i

/** A line break within a cell is a space to whoever reads it; the sign that keeps a name from being a formula is no part of it. */
const readCell = (cell: string) =>
  withoutUnseen(cell)
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/^'(?=[=+\-@])/, '')
    .replace(NOTHING, '')
    .replace(WITH_EXPONENT, (number) => String(Number(number.replace(',', '.'))))

/** Titles, dates and remarks stand above the headings in so many lines at most. */
const MOST_ABOVE = 20

type Table = readonly (readonly string[])[]

/** «Контакты» may stand above «Телефон» and «Telegram». */
const joinLines = (upper: readonly string[] = [], lower: readonly string[] = []) =>
  Array.from(upper.length > lower.length ? upper : lower, (_, nth) => lower[nth] || upper[nth] || '')

interface Heading {
  at: number
  /** How many columns it names. */
  found: number
  /** Whether it takes two lines. */
  isHigh: boolean
}

/** The line that names most columns: a title may have one of their names, too. */
function findHeading(lines: Table, count: CountHeadings): Heading {
  const headings = lines.slice(0, MOST_ABOVE).map((cells, at): Heading => {
    const [one, other] = [count(cells), count(lines[at + 1] ?? [])]
    const both = count(joinLines(cells, lines[at + 1]))
    const isHigh = both > Math.max(one, other)
    return { at, found: isHigh ? both : one, isHigh }
  })
  const most = Math.max(0, ...headings.map(({ found }) => found))
  return headings.find(({ found }) => found === most) ?? { at: 0, found: 0, isHigh: false }
}

/** The lines from the headings on, or all of them where there are none. */
function readLines(table: Table, count: CountHeadings): TableLine[] {
  const lines = table.map((cells) => cells.map(readCell))
  const { at: start, found, isHigh } = findHeading(lines, count)
  if (isHigh) lines.splice(start, 2, [], joinLines(lines[start], lines[start + 1]))
  const heading = found ? lines[start]?.join() : undefined
  return (
    lines
      .map((cells, index) => ({ line: index + 1, cells }))
      .filter(({ cells }, index) => index >= start && cells.some((cell) => cell))
      // Each page of a report may begin with them.
      .filter(({ cells, line }) => line === start + 1 || cells.join() !== heading)
  )
}

/** A whole cell in quotes may hold separators and line breaks; other quotes belong to what stands there. */
const QUOTED = /(^|[\r\n\t;,] *)"((?:[^"]|"")*)"(?= *(?:[\r\n\t;,]|$))/g
const SEPARATORS = ['\t', ';', ',']

const findSeparator = (line: string) => SEPARATORS.find((sign) => line.includes(sign))

/**
 * A text such as spreadsheets save. The headings or, without them, the first line tell what separates the cells; a line may
 * do without it.
 */
export function parseTableText(text: string, count: CountHeadings = () => 0): TableLine[] {
  const quoted: string[] = []
  // Spreadsheets take «sep=;» for themselves, and don't count it as a line.
  const bare = text.replace(/^sep=.\r?\n/i, '').replace(QUOTED, (_, before: string, cell: string) => {
    quoted.push(cell.replaceAll('""', '"'))
    return `${before}\0`
  })
  const lines = bare.split(/\r\n|\r|\n/)
  const split = (lines: readonly string[], separatorOf: (line: string) => string | undefined) => {
    const left = quoted.values()
    return lines.map((line) => {
      const separator = separatorOf(line)
      const cells = separator ? line.split(separator) : [line]
      return cells.map((cell) => cell.replace('\0', () => left.next().value ?? ''))
    })
  }
  const heading = findHeading(split(lines.slice(0, MOST_ABOVE), findSeparator), count).at
  const usual = findSeparator(lines[heading] ?? '')
  const table = split(lines, (line) => (usual && !line.includes(usual) ? findSeparator(line) : usual))
  return readLines(table, count)
}

const startsWith = (bytes: ArrayBuffer, signs: number[]) => {
  const start = new Uint8Array(bytes, 0, Math.min(signs.length, bytes.byteLength))
  return signs.every((sign, index) => start[index] === sign)
}

/** Spreadsheets save «Текст Юникод» in two bytes a letter, and on Russian computers other texts still in the old encoding. */
function decode(bytes: ArrayBuffer): string {
  if (startsWith(bytes, [0xff, 0xfe])) return new TextDecoder('utf-16le').decode(bytes)
  if (startsWith(bytes, [0xfe, 0xff])) return new TextDecoder('utf-16be').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

interface TableFile {
  lines: TableLine[]
  /** How many other sheets hold something. */
  otherSheets: number
}

/**
 * The lines of a text file or of the sheet that names most columns, whatever the file is called, from the headings on. Formulas
 * give their results.
 */
export async function readTableFile(file: Blob, count: CountHeadings): Promise<TableFile> {
  const bytes = await file.arrayBuffer()
  const isOld = startsWith(bytes, [0xd0, 0xcf, 0x11, 0xe0])
  if (isOld || startsWith(bytes, [0x50, 0x4b])) {
    const sheets = await (isOld ? readOldSheets(bytes) : readSheets(bytes)).catch((error) => {
      // Other messages are for whoever looks after the reader.
      const reason = /[а-я]/.test(error.message) ? `: ${error.message}` : ''
      throw new Refused(`Таблицу не удалось прочитать${reason}. Сохраните её заново как .xlsx или .csv`)
    })
    const filled = sheets.filter((lines) => lines.some((cells) => cells.some((cell) => cell.trim())))
    // Before the list may stand a cover, or a table of results.
    const counts = filled.map((lines) => findHeading(lines, count).found)
    const lines = filled[counts.indexOf(Math.max(...counts))] ?? []
    return { lines: readLines(lines, count), otherSheets: Math.max(0, filled.length - 1) }
  }
  const text = decode(bytes)
  if (text.includes('\0')) throw new Refused('Это не таблица. Подойдёт файл .xlsx или .csv')
  const lines = /^\s*</.test(text) ? readLines(readPageTable(text), count) : parseTableText(text, count)
  return { lines, otherSheets: 0 }
}

/** A name such as «11.09» has become a date there, and a long fraction looks like thousands. */
function toText(cell: unknown): string {
  if (typeof cell === 'number') return String(Math.round(100 * cell) / 100)
  if (!(cell instanceof Date)) return String(cell ?? '')
  return Number.isNaN(cell.getTime()) ? '' : cell.toISOString().replace(/^(\d+)-(\d+)-(\d+).*/, '$3.$2.$1')
}

const toTable = (rows: readonly (readonly unknown[])[]): Table => rows.map((row) => row.map(toText))

async function readSheets(bytes: ArrayBuffer): Promise<Table[]> {
  const { openWorkbook } = await import('./workbook.ts')
  return (await openWorkbook(bytes)).map(toTable)
}

const readOldSheets = async (bytes: ArrayBuffer): Promise<Table[]> =>
  (await import('./old-workbook.ts')).readOldWorkbook(bytes).map(toTable)

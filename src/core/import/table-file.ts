import { Refused } from '../writing/write.ts'

/** A line of a table that holds something. */
export interface TableLine {
  /** Its number as the spreadsheet shows it. */
  line: number
  cells: string[]
}

/** Whether these are the names of the columns that a room looks for. */
export type IsHeading = (cells: readonly string[]) => boolean

/** «7,99912E+10»: a spreadsheet has shortened the number, and its last digits are lost. */
export const isShortened = (cell: string) => /^\d([.,]\d+)?e\+?\d+$/i.test(cell)

/** A dash, and what a formula gives that has found nothing. */
const NOTHING = /^([-–—−]+|#(Н\/Д|N\/A|[\p{L}\d/]+[!?]))$/iu

/** A line break within a cell is a space to whoever reads it; the sign that keeps a name from being a formula is no part of it. */
const readCell = (cell: string) =>
  cell
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/^'(?=[=+\-@])/, '')
    .replace(NOTHING, '')

/** Titles, dates and remarks stand above the headings in so many lines at most. */
const MOST_ABOVE = 20

type Table = readonly (readonly string[])[]

const hasHeading = (lines: Table, isHeading: IsHeading) => lines.slice(0, MOST_ABOVE).some(isHeading)
const findHeading = (lines: Table, isHeading: IsHeading) =>
  Math.max(0, lines.slice(0, MOST_ABOVE).findIndex(isHeading))

/** The lines from the headings on, or all of them where there are none. */
function readLines(table: Table, isHeading: IsHeading): TableLine[] {
  const lines = table.map((cells) => cells.map(readCell))
  const start = findHeading(lines, isHeading)
  return lines
    .map((cells, index) => ({ line: index + 1, cells }))
    .filter(({ cells }, index) => index >= start && cells.some((cell) => cell))
}

/** A whole cell in quotes may hold separators and line breaks; other quotes belong to what stands there. */
const QUOTED = /(^|[\r\n\t;,] *)"((?:[^"]|"")*)"(?= *(?:[\r\n\t;,]|$))/g
const SEPARATORS = ['\t', ';', ',']

const findSeparator = (line: string) => SEPARATORS.find((sign) => line.includes(sign))

/**
 * A text such as spreadsheets save. The headings or, without them, the first line tell what separates the cells; a line may
 * do without it.
 */
export function parseTableText(text: string, isHeading: IsHeading = () => false): TableLine[] {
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
  const heading = findHeading(split(lines.slice(0, MOST_ABOVE), findSeparator), isHeading)
  const usual = findSeparator(lines[heading] ?? '')
  const table = split(lines, (line) => (usual && !line.includes(usual) ? findSeparator(line) : usual))
  return readLines(table, isHeading)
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

/**
 * The lines of a text file or of the first sheet with such headings, whatever the file is called, from the headings on.
 * Formulas give their results.
 */
export async function readTableFile(file: Blob, isHeading: IsHeading): Promise<TableLine[]> {
  const bytes = await file.arrayBuffer()
  const isOld = startsWith(bytes, [0xd0, 0xcf, 0x11, 0xe0])
  if (isOld || startsWith(bytes, [0x50, 0x4b])) {
    const sheets = await (isOld ? readOldSheets(bytes) : readSheets(file)).catch((error) => {
      throw new Refused(
        `Таблицу не удалось прочитать. Сохраните её заново как .xlsx или .csv (${error.message})`,
      )
    })
    // Before the list may stand a cover.
    return readLines(sheets.find((lines) => hasHeading(lines, isHeading)) ?? sheets[0] ?? [], isHeading)
  }
  const text = decode(bytes)
  if (/^\s*</.test(text)) return readLines(readPage(text), isHeading)
  if (text.includes('\0')) throw new Refused('Это не таблица. Подойдёт файл .xlsx или .csv')
  return parseTableText(text, isHeading)
}

/** Programs also save web pages and XML under the name of a table. */
const readPage = (text: string): Table =>
  [...new DOMParser().parseFromString(text, 'text/html').querySelectorAll('tr, row')].map((row) =>
    [...row.children].map((cell) => cell.textContent ?? ''),
  )

/** A name such as «11.09» has become a date there. */
const toText = (cell: unknown) =>
  cell instanceof Date ? cell.toISOString().replace(/^(\d+)-(\d+)-(\d+).*/, '$3.$2.$1') : String(cell ?? '')

async function readSheets(file: Blob): Promise<Table[]> {
  const { default: readWorkbook } = await import('read-excel-file/browser')
  return (await readWorkbook(file)).map(({ data }) => data.map((row) => row.map(toText)))
}

const readOldSheets = async (bytes: ArrayBuffer): Promise<Table[]> =>
  (await import('./old-workbook.ts')).readOldWorkbook(bytes)

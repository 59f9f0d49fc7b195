import { Refused } from '../writing/write.ts'

/** A line of a table that holds something. */
export interface TableLine {
  /** Its number as the spreadsheet shows it. */
  line: number
  cells: string[]
}

/** «7,99912E+10»: a spreadsheet has shortened the number, and its last digits are lost. */
export const isShortened = (cell: string) => /^\d([.,]\d+)?e\+?\d+$/i.test(cell)

/** A line break within a cell is a space to whoever reads it. */
const numberLines = (lines: string[][]): TableLine[] =>
  lines
    .map((cells, index) => ({
      line: index + 1,
      cells: cells.map((cell) => cell.replace(/\s+/g, ' ').trim()),
    }))
    .filter(({ cells }) => cells.some((cell) => cell))

/** A whole cell in quotes may hold separators and line breaks; other quotes belong to what stands there. */
const QUOTED = /(^|[\r\n\t;,] *)"((?:[^"]|"")*)"(?= *(?:[\r\n\t;,]|$))/g
const SEPARATORS = ['\t', ';', ',']

const findSeparator = (line: string | undefined) => SEPARATORS.find((sign) => line?.includes(sign))

/** A text such as spreadsheets save. The first line tells what separates the cells; a line may do without it. */
export function parseTableText(text: string): TableLine[] {
  const quoted: string[] = []
  const bare = text.replace(QUOTED, (_, before: string, cell: string) => {
    quoted.push(cell.replaceAll('""', '"'))
    return `${before}\0`
  })
  const lines = bare.split(/\r\n|\r|\n/)
  const usual = findSeparator(lines[0])
  const split = (line: string) =>
    usual ? line.split(line.includes(usual) ? usual : (findSeparator(line) ?? usual)) : [line]
  return numberLines(
    lines.map((line) => split(line).map((cell) => cell.replace('\0', () => quoted.shift() ?? ''))),
  )
}

/** Spreadsheets on Russian computers still save texts in the old encoding. */
function decode(bytes: ArrayBuffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

const startsWith = (bytes: ArrayBuffer, signs: number[]) => {
  const start = new Uint8Array(bytes, 0, Math.min(signs.length, bytes.byteLength))
  return signs.every((sign, index) => start[index] === sign)
}

/** The first sheet of a workbook or the lines of a text file, whatever the file is called. Formulas give their results. */
export async function readTableFile(file: Blob): Promise<TableLine[]> {
  const bytes = await file.arrayBuffer()
  if (startsWith(bytes, [0xd0, 0xcf, 0x11, 0xe0]))
    throw new Refused('Старый формат .xls не читается. Сохраните таблицу как .xlsx')
  if (startsWith(bytes, [0x50, 0x4b])) return readWorkbook(file)
  const text = decode(bytes)
  if (text.includes('\0')) throw new Refused('Это не таблица. Подойдёт файл .xlsx или .csv')
  return parseTableText(text)
}

async function readWorkbook(file: Blob): Promise<TableLine[]> {
  const { readSheet } = await import('read-excel-file/browser')
  const rows = await readSheet(file).catch((error) => {
    throw new Refused(
      `Таблицу не удалось прочитать. Сохраните её заново как .xlsx или .csv (${error.message})`,
    )
  })
  return numberLines(rows.map((row) => row.map((cell) => String(cell ?? ''))))
}

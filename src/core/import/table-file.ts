import { Refused } from '../writing/write.ts'

/** A line of a table that holds something. */
export interface TableLine {
  /** Its number as the spreadsheet shows it. */
  line: number
  cells: string[]
}

/** A line of text with its separator: a tab, else a semicolon, else a comma. Quoted cells may hold any of them. */
function splitLine(line: string): string[] {
  const quoted = /"(?:[^"]|"")*"/g
  const bare = line.replace(quoted, '')
  const separator = ['\t', ';'].find((sign) => bare.includes(sign)) ?? ','
  const texts: string[] = []
  const marked = line.replace(quoted, (cell) => {
    texts.push(cell.slice(1, -1).replaceAll('""', '"'))
    return '\0'
  })
  return marked.split(separator).map((cell) => cell.replaceAll('\0', () => texts.shift() ?? '').trim())
}

const numberLines = (lines: string[][]): TableLine[] =>
  lines.map((cells, index) => ({ line: index + 1, cells })).filter(({ cells }) => cells.some((cell) => cell))

/** A text such as spreadsheets save. */
export const parseTableText = (text: string) => numberLines(text.split(/\r\n|\r|\n/).map(splitLine))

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
  return numberLines(rows.map((row) => row.map((cell) => String(cell ?? '').trim())))
}

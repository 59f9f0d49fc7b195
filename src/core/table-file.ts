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

/** The cells of a text such as spreadsheets save, line by line; lines without any are left out. */
export const parseTableText = (text: string): string[][] =>
  text
    .split(/\r\n|\r|\n/)
    .filter((line) => line.trim())
    .map(splitLine)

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
export async function readTableFile(file: Blob): Promise<string[][]> {
  const bytes = await file.arrayBuffer()
  if (startsWith(bytes, [0xd0, 0xcf, 0x11, 0xe0]))
    throw new Error('Старый формат .xls не читается. Сохраните таблицу как .xlsx')
  if (!startsWith(bytes, [0x50, 0x4b])) return parseTableText(decode(bytes))
  const { readSheet } = await import('read-excel-file/browser')
  const rows = await readSheet(file)
  return rows
    .map((row) => row.map((cell) => String(cell ?? '').trim()))
    .filter((row) => row.some((cell) => cell))
}

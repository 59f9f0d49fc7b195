/**
 * Workbooks as Excel wrote them until 2007, and as bookkeeping programs still do (.xls): a small file system that holds one
 * stream of records. Only what the cells show is read.
 */

const ENDS = 0xffff_fffa

/** Follows the sectors of a stream from one to the next; `table` names for each the one behind it. */
function readChain(first: number, table: readonly number[], sector: (nth: number) => Uint8Array): Uint8Array {
  const sectors: Uint8Array[] = []
  for (let nth = first; nth < ENDS && sectors.length <= table.length; nth = table[nth] ?? ENDS)
    sectors.push(sector(nth))
  const stream = new Uint8Array(sectors.reduce((size, { length }) => size + length, 0))
  let at = 0
  for (const one of sectors) {
    stream.set(one, at)
    at += one.length
  }
  return stream
}

const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)

const readNumbers = (bytes: Uint8Array) => {
  const view = viewOf(bytes)
  return Array.from({ length: bytes.length >> 2 }, (_, nth) => view.getUint32(4 * nth, true))
}

const FILE_ENTRY = 128
const HAS_PASSWORD = 'она защищена паролем'

/** The stream with the workbook's records. */
function findWorkbook(file: Uint8Array): Uint8Array {
  const head = viewOf(file)
  const number = (at: number) => head.getUint32(at, true)
  const size = 1 << head.getUint16(30, true)
  const smallSize = 1 << head.getUint16(32, true)
  const sector = (nth: number) => file.subarray((nth + 1) * size, (nth + 2) * size)
  const tables = readNumbers(file.subarray(76, 512)).filter((nth) => nth < ENDS)
  const table = tables.flatMap((nth) => readNumbers(sector(nth)))

  const folder = readChain(number(48), table, sector)
  const entries = Array.from({ length: folder.length / FILE_ENTRY }, (_, nth) => {
    const entry = viewOf(folder.subarray(nth * FILE_ENTRY, (nth + 1) * FILE_ENTRY))
    const name = new TextDecoder('utf-16le').decode(new Uint8Array(entry.buffer, entry.byteOffset, 64))
    return { name: name.split('\0')[0], first: entry.getUint32(116, true), size: entry.getUint32(120, true) }
  })
  if (entries.some(({ name }) => name === 'EncryptedPackage')) throw new Error(HAS_PASSWORD)
  const book = entries.find(({ name }) => name === 'Workbook' || name === 'Book')
  if (!book) throw new Error('в файле нет таблицы')
  if (book.size >= number(56)) return readChain(book.first, table, sector)
  // Short streams share the first entry's.
  const shared = readChain(entries[0]?.first ?? ENDS, table, sector)
  const smallTable = readNumbers(readChain(number(60), table, sector))
  return readChain(book.first, smallTable, (nth) => shared.subarray(nth * smallSize, (nth + 1) * smallSize))
}

interface Note {
  kind: number
  /** More than one where it was too long. */
  parts: Uint8Array[]
}

const CONTINUED = 0x3c

function readNotes(stream: Uint8Array): Note[] {
  const view = viewOf(stream)
  const notes: Note[] = []
  for (let at = 0; at + 4 <= stream.length; ) {
    const kind = view.getUint16(at, true)
    const part = stream.subarray(at + 4, at + 4 + view.getUint16(at + 2, true))
    if (kind === CONTINUED) notes.at(-1)?.parts.push(part)
    else notes.push({ kind, parts: [part] })
    at += 4 + part.length
  }
  return notes
}

/** Reads texts that may go on in the next part. */
function createReader(parts: readonly Uint8Array[], start: number) {
  let nth = 0
  let at = start
  let isNewPart = false
  const byte = () => {
    const value = parts[nth]?.[at++] ?? 0
    isNewPart = at >= (parts[nth]?.length ?? 0)
    if (isNewPart) [nth, at] = [nth + 1, 0]
    return value
  }
  const short = () => byte() + 256 * byte()
  const long = () => short() + 65536 * short()
  return (): string => {
    const [count, form] = [short(), byte()]
    const remarks = (form & 8 ? 4 * short() : 0) + (form & 4 ? long() : 0)
    // Letters take one byte or two, which each part says anew.
    let isWide = form & 1
    let text = ''
    while (text.length < count && nth < parts.length) {
      if (isNewPart) isWide = byte() & 1
      text += String.fromCharCode(isWide ? short() : byte())
    }
    for (let left = remarks; left > 0 && nth < parts.length; left--) byte()
    return text
  }
}

/** A short number keeps 30 bits: a whole one, or the beginning of a fraction; hundredths may be meant. */
function readShortNumber(bits: number): number {
  const view = new DataView(new ArrayBuffer(8))
  view.setInt32(4, bits & ~3, true)
  const value = bits & 2 ? bits >> 2 : view.getFloat64(0, true)
  return bits & 1 ? value / 100 : value
}

const BEGIN = 0x809
const END = 0x0a
/** What begins: also drawings do, whose figures are no cells. */
const SHEET = 0x10
const PASSWORD = 0x2f
/** How a cell is shown: the number of a format, and a format that the file itself describes. */
const STYLE = 0xe0
const FORMAT = 0x41e
const SHARED_TEXTS = 0xfc
const CELL = {
  sharedText: 0xfd,
  text: 0x204,
  formattedText: 0xd6,
  number: 0x203,
  shortNumber: 0x27e,
  shortNumbers: 0xbd,
  formula: 0x06,
  formulaText: 0x207,
}

/** Sheets have no more columns. */
const MOST_COLUMNS = 256

const FIRST_DAY = Date.UTC(1899, 11, 30)
const DAY = 86_400_000

/** The cells of all sheets; of formulas what they come to, and nothing where that is an error. */
export function readOldWorkbook(file: ArrayBuffer): (string | number | Date)[][][] {
  const sheets: (string | number | Date)[][][] = []
  const styles: number[] = []
  const dateFormats = new Set([14, 15, 16, 17, 22])
  const open: number[] = []
  let shared: string[] = []
  let isModern = true
  /** A formula's text follows it. */
  let awaited: [row: number, column: number] | undefined

  const put = (row: number, column: number, value: string | number | Date) => {
    const sheet = sheets.at(-1)
    if (!sheet || open.at(-1) !== SHEET || column >= MOST_COLUMNS) return
    while (sheet.length <= row) sheet.push([])
    const cells = sheet[row] ?? []
    while (cells.length < column) cells.push('')
    cells[column] = value
  }
  const putNumber = (row: number, column: number, style: number, value: number) =>
    put(row, column, dateFormats.has(styles[style] ?? 0) ? new Date(FIRST_DAY + value * DAY) : value)
  const readText = ({ parts }: Note, start: number) => {
    if (isModern) return createReader(parts, start)()
    const [part = new Uint8Array()] = parts
    const end = start + 2 + viewOf(part).getUint16(start, true)
    return new TextDecoder('windows-1251').decode(part.subarray(start + 2, end))
  }

  for (const note of readNotes(findWorkbook(new Uint8Array(file)))) {
    const [part = new Uint8Array()] = note.parts
    const view = viewOf(part)
    const short = (at: number) => view.getUint16(at, true)
    switch (note.kind) {
      case BEGIN:
        isModern = short(0) >= 0x600
        open.push(short(2))
        if (short(2) === SHEET) sheets.push([])
        break
      case END:
        open.pop()
        break
      case PASSWORD:
        throw new Error(HAS_PASSWORD)
      case STYLE:
        styles.push(short(2))
        break
      case FORMAT:
        if (/[dy]/i.test(readText(note, 2).replace(/"[^"]*"|\[[^\]]*\]/g, ''))) dateFormats.add(short(0))
        break
      case SHARED_TEXTS: {
        const next = createReader(note.parts, 8)
        // Each takes three bytes at least.
        shared = Array.from({ length: Math.min(view.getUint32(4, true), file.byteLength / 3) }, next)
        break
      }
      case CELL.sharedText:
        put(short(0), short(2), shared[view.getUint32(6, true)] ?? '')
        break
      case CELL.text:
      case CELL.formattedText:
        put(short(0), short(2), readText(note, 6))
        break
      case CELL.number:
        putNumber(short(0), short(2), short(4), view.getFloat64(6, true))
        break
      case CELL.shortNumber:
        putNumber(short(0), short(2), short(4), readShortNumber(view.getInt32(6, true)))
        break
      case CELL.shortNumbers:
        for (let at = 4; at + 6 < part.length; at += 6)
          putNumber(
            short(0),
            short(2) + (at - 4) / 6,
            short(at),
            readShortNumber(view.getInt32(at + 2, true)),
          )
        break
      case CELL.formula:
        if (short(12) !== 0xffff) putNumber(short(0), short(2), short(4), view.getFloat64(6, true))
        else if (part[6] === 0) awaited = [short(0), short(2)]
        break
      case CELL.formulaText:
        if (awaited) put(...awaited, readText(note, 0))
        awaited = undefined
    }
  }
  return sheets
}

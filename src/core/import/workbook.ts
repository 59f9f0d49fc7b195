import { strFromU8, strToU8, zipSync } from 'fflate'
import readWorkbook from 'read-excel-file/browser'
import { unzip } from '../files/unzip.ts'

/** The package takes 🦈 for another sign where it is written as a number. */
const writeOutSigns = (xml: string) =>
  xml.replace(/&#(?:x([\da-f]{5,6})|(\d{5,7}));/gi, (written, hex, decimal) => {
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
    return code > 0xffff ? String.fromCodePoint(code) : written
  })

/** Something may have been typed at a sheet's far end by mistake; the package would fill all lines up to there. */
const FAR_CELLS = /<c [^>]*\br="[A-Z]{3}\d+"[^>]*?(?:\/>|>.*?<\/c>)/gs

/** The cells of all sheets of an .xlsx file. */
export async function openWorkbook(file: ArrayBuffer) {
  const parts = unzip(file, (name) => /\.(xml|rels)$/.test(name))
  if (!Object.keys(parts).some((name) => name.includes('worksheets/')))
    throw new Error('в ней нет листов Excel')
  for (const [name, part] of Object.entries(parts)) {
    if (/sharedStrings|worksheets/.test(name))
      parts[name] = strToU8(writeOutSigns(strFromU8(part)).replace(FAR_CELLS, ''))
  }
  return (await readWorkbook(new Blob([zipSync(parts, { level: 0 })]))).map(({ data }) => data)
}

import { strFromU8, strToU8, zipSync } from 'fflate'
import readWorkbook from 'read-excel-file/browser'
import { unzip } from '../files/unzip.ts'

/** The package takes 🦈 for another sign where it is written as a number. */
const writeOutSigns = (xml: string) =>
  xml.replace(/&#(?:x([\da-f]{5,6})|(\d{5,7}));/gi, (written, hex, decimal) => {
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
    return code > 0xffff ? String.fromCodePoint(code) : written
  })

/** The cells of all sheets of an .xlsx file. */
export async function openWorkbook(file: ArrayBuffer) {
  const parts = unzip(file, (name) => /\.(xml|rels)$/.test(name))
  for (const [name, part] of Object.entries(parts)) {
    if (/sharedStrings|worksheets/.test(name)) parts[name] = strToU8(writeOutSigns(strFromU8(part)))
  }
  return (await readWorkbook(new Blob([zipSync(parts, { level: 0 })]))).map(({ data }) => data)
}

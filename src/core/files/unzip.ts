import { unzipSync } from 'fflate'

/** A small file can unpack to more than the device has. */
const MOST_BYTES = 200_000_000

/** The parts of an Office document, or those that are wanted. */
export function unzip(file: ArrayBuffer, isWanted: (name: string) => boolean = () => true) {
  let left = MOST_BYTES
  return unzipSync(new Uint8Array(file), {
    filter({ name, originalSize }) {
      if (!isWanted(name)) return false
      left -= originalSize
      if (left < 0) throw new Error('файл слишком большой')
      return true
    },
  })
}

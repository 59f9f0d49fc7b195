const JPEG = 0xffd8
const JPEG_PIXELS = 0xffda
const JPEG_END = 0xffd9
const FILLING = 0xffff
/** «PNG», «RIFF» and «IEND», as four bytes make one number. */
const PNG = 0x89504e47
const RIFF = 0x52494646
const PNG_END = 0x49454e44

/** Whether a picture's file ends before the picture does, after a copy that broke off: browsers draw the rest in grey. */
export function isCutOff(file: DataView): boolean {
  const size = file.byteLength
  if (size < 12) return true
  if (file.getUint32(0) === RIFF) return file.getUint32(4, true) + 8 > size
  if (file.getUint32(0) === PNG) {
    let at = 8
    while (at + 8 <= size && file.getUint32(at + 4) !== PNG_END) at += 12 + file.getUint32(at)
    return at + 8 > size
  }
  if (file.getUint16(0) !== JPEG) return false
  let at = 2
  // What stands before the pixels tells its length; a preview in it has an end of its own.
  while (at + 4 <= size && file.getUint16(at) !== JPEG_PIXELS)
    at += file.getUint16(at) === FILLING ? 1 : 2 + file.getUint16(at + 2)
  while (at + 2 <= size && file.getUint16(at) !== JPEG_END) at++
  return at + 2 > size
}

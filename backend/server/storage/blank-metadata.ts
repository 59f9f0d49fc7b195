import type { FileHandle } from 'node:fs/promises'
import { crc32 } from 'node:zlib'
import { findType } from './file-types.ts'

/** One part of a file that says something besides the picture. */
interface Remark {
  at: number
  size: number
  /** Written in its place; the rest becomes zeros. */
  kept?: Buffer
  /** Whether a checksum follows, which also covers the four letters before the part. */
  isChecked?: boolean
}

const ORIENTATION = 0x0112

/** Of what a camera has noted only which side is up, in the same form. */
function keepOrientation(exif: Buffer): Buffer | undefined {
  const isLittle = exif.toString('latin1', 6, 8) === 'II'
  const read = (at: number) => {
    if (at + 2 > exif.length) return 0
    return isLittle ? exif.readUInt16LE(at) : exif.readUInt16BE(at)
  }
  // The first list of notes stands within these 64 KB.
  const first = 6 + read(isLittle ? 10 : 12)
  for (let entry = 0; entry < read(first); entry++) {
    const at = first + 2 + 12 * entry
    if (read(at) !== ORIENTATION) continue
    const one = Buffer.from(isLittle ? [1, 0] : [0, 1])
    const start = Buffer.from(isLittle ? [8, 0, 0, 0] : [0, 0, 0, 8])
    return Buffer.concat([exif.subarray(0, 10), start, one, exif.subarray(at, at + 12)])
  }
  return undefined
}

/** Gives less where the file ends before. */
type Read = (at: number, size: number) => Promise<Buffer>

/** What stands behind a picture: others that a phone took along with it, a film, what was there before it was cut. */
const REST = Number.POSITIVE_INFINITY

const PIECE = 65_536

/** The next sign after the pixels from there on. Between them 0xff is followed by 0, by the number of a stretch, or by itself. */
async function findNextSign(read: Read, from: number): Promise<number> {
  for (let at = from; ; at += PIECE) {
    const piece = await read(at, PIECE + 1)
    for (let sign = piece.indexOf(0xff); sign >= 0 && sign < PIECE; sign = piece.indexOf(0xff, sign + 1)) {
      const kind = piece[sign + 1] ?? 0
      if (kind >= 0xc0 && kind !== 0xff && (kind < 0xd0 || kind > 0xd7)) return at + sign
    }
    if (piece.length <= PIECE) return at + piece.length
  }
}

/** Colours are told by two of a JPEG's sixteen kinds of notes, and its measures by the first. */
const JPEG_COLOURS = /^(ICC_PROFILE|Adobe)/

async function* findInJpeg(read: Read): AsyncGenerator<Remark> {
  for (let at = 2; ; ) {
    const head = await read(at, 4)
    if (head.length < 4) return
    const [start, kind] = [head[0], head[1] ?? 0]
    const size = head.readUInt16BE(2) - 2
    if (start !== 0xff || kind === 0xff) {
      at = await findNextSign(read, at + 1)
    } else if (kind === 0xd9) {
      yield { at: at + 2, size: REST }
      return
    } else if (kind === 0xda) {
      at = await findNextSign(read, at + 4 + size)
    } else {
      if ((kind >= 0xe0 && kind <= 0xef) || kind === 0xfe) {
        const part = await read(at + 4, size)
        const name = part.toString('latin1', 0, 11)
        const isMeasures = kind === 0xe0 && name.startsWith('JFIF\0')
        if (!isMeasures && !JPEG_COLOURS.test(name)) {
          yield { at: at + 4, size, kept: name.startsWith('Exif') ? keepOrientation(part) : undefined }
        }
      }
      at += 4 + size
    }
  }
}

/** Parts that a picture can't do without have a large first letter; these say how to show it. */
const PNG_LOOKS = /^([A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|sBIT|bKGD|pHYs|cICP|mDCV|cLLI|acTL|fcTL|fdAT)/

async function* findInPng(read: Read): AsyncGenerator<Remark> {
  for (let at = 8; ; ) {
    const head = await read(at, 8)
    if (head.length < 8) return
    const [size, kind] = [head.readUInt32BE(0), head.toString('latin1', 4)]
    if (!PNG_LOOKS.test(kind)) yield { at: at + 8, size, isChecked: true }
    at += 12 + size
    if (kind !== 'IEND') continue
    yield { at, size: REST }
    return
  }
}

const WEBP_LOOKS = /^(VP8.|ALPH|ANIM|ANMF|ICCP)$/

async function* findInWebp(read: Read): AsyncGenerator<Remark> {
  const end = 8 + (await read(4, 4)).readUInt32LE()
  for (let at = 12; at < end; ) {
    const head = await read(at, 8)
    if (head.length < 8) return
    const [kind, size] = [head.toString('latin1', 0, 4), head.readUInt32LE(4)]
    if (!WEBP_LOOKS.test(kind)) yield { at: at + 8, size }
    at += 8 + size + (size % 2)
  }
  yield { at: end, size: REST }
}

/** A large picture may have thousands, of which a hundred say something; a file made of nothing else would keep the disk busy. */
const MOST_PARTS = 20_000
const MOST_REMARKS = 1000

const finders: Record<string, (read: Read) => AsyncGenerator<Remark>> = {
  'image/jpeg': findInJpeg,
  'image/png': findInPng,
  'image/webp': findInWebp,
}

/**
 * A photo says where it was taken, when, and with what; at a public address anybody could read that. Pages send pictures that
 * they have drawn anew, but whoever calls the store himself may not. What is said is overwritten, so that the picture itself
 * needn't be understood, and the file keeps its length. Where a file ends too early, so does what it says.
 */
export async function blankMetadata(file: FileHandle): Promise<void> {
  const { size: length } = await file.stat()
  let parts = 0
  let piece = { from: 0, content: Buffer.alloc(0) }
  const read: Read = async (at, size) => {
    if (++parts > MOST_PARTS) return Buffer.alloc(0)
    const end = Math.min(at + size, length)
    if (at < piece.from || end > piece.from + piece.content.length) {
      const content = Buffer.alloc(Math.max(0, Math.min(Math.max(size, PIECE), length - at)))
      await file.read(content, 0, content.length, at)
      piece = { from: at, content }
    }
    return piece.content.subarray(at - piece.from, Math.max(at, end) - piece.from)
  }
  const remarks = finders[findType(await read(0, 16), '')]?.(read) ?? []
  let count = 0
  for await (const { at, size, kept, isChecked } of remarks) {
    const isTooMuch = ++count > MOST_REMARKS
    const end = isTooMuch ? length : Math.min(at + size, length)
    let sum = isChecked ? crc32(await read(at - 4, 4)) : 0
    for (let start = at; start < end; start += PIECE) {
      const blank = Buffer.alloc(Math.min(PIECE, end - start))
      if (start === at) kept?.copy(blank)
      await file.write(blank, 0, blank.length, start)
      sum = crc32(blank, sum)
    }
    if (isTooMuch) return
    if (!isChecked || end + 4 > length) continue
    const written = Buffer.alloc(4)
    written.writeUInt32BE(sum)
    await file.write(written, 0, 4, end)
  }
}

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
  const read = (at: number) => (isLittle ? exif.readUInt16LE(at) : exif.readUInt16BE(at))
  const first = 6 + (isLittle ? exif.readUInt32LE(10) : exif.readUInt32BE(10))
  for (let entry = 0; entry < read(first); entry++) {
    const at = first + 2 + 12 * entry
    if (read(at) !== ORIENTATION) continue
    const one = Buffer.from(isLittle ? [1, 0] : [0, 1])
    const start = Buffer.from(isLittle ? [8, 0, 0, 0] : [0, 0, 0, 8])
    return Buffer.concat([exif.subarray(0, 10), start, one, exif.subarray(at, at + 12)])
  }
  return undefined
}

type Read = (at: number, size: number) => Promise<Buffer>

async function* findInJpeg(read: Read): AsyncGenerator<Remark> {
  for (let at = 2; ; ) {
    const head = await read(at, 4)
    const kind = head.readUInt16BE(0)
    // What follows are the pixels.
    if (kind < 0xffc0 || kind === 0xffda) return
    const size = head.readUInt16BE(2) - 2
    // Exif and XMP, Photoshop's notes, a comment.
    if (kind === 0xffe1 || kind === 0xffed || kind === 0xfffe) {
      const part = await read(at + 4, size)
      const isExif = part.toString('latin1', 0, 4) === 'Exif'
      yield { at: at + 4, size, kept: isExif ? keepOrientation(part) : undefined }
    }
    at += 4 + size
  }
}

async function* findInPng(read: Read): AsyncGenerator<Remark> {
  for (let at = 8; ; ) {
    const head = await read(at, 8)
    const [size, kind] = [head.readUInt32BE(0), head.toString('latin1', 4)]
    if (kind === 'IEND') return
    if (/^(eXIf|tEXt|zTXt|iTXt)$/.test(kind)) yield { at: at + 8, size, isChecked: true }
    at += 12 + size
  }
}

async function* findInWebp(read: Read): AsyncGenerator<Remark> {
  for (let at = 12; ; ) {
    const head = await read(at, 8)
    const [kind, size] = [head.toString('latin1', 0, 4), head.readUInt32LE(4)]
    if (kind === 'EXIF' || kind === 'XMP ') yield { at: at + 8, size }
    at += 8 + size + (size % 2)
  }
}

/** Pictures have some hundred; a file made of nothing else would keep the disk busy. */
const MOST_PARTS = 20_000

const finders: Record<string, (read: Read) => AsyncGenerator<Remark>> = {
  'image/jpeg': findInJpeg,
  'image/png': findInPng,
  'image/webp': findInWebp,
}

/**
 * A photo says where it was taken, when, and with what; at a public address anybody could read that. Pages send pictures that
 * they have drawn anew, but whoever calls the store himself may not. What is said is overwritten, so that the picture itself
 * needn't be understood, and the file keeps its length.
 */
export async function blankMetadata(file: FileHandle): Promise<void> {
  const { size: length } = await file.stat()
  let parts = 0
  const read: Read = async (at, size) => {
    if (at + size > length || ++parts > MOST_PARTS) throw new RangeError('This is no whole picture')
    const { buffer } = await file.read(Buffer.alloc(size), 0, size, at)
    return buffer
  }
  try {
    const remarks = finders[findType(await read(0, 16), '')]?.(read) ?? []
    for await (const { at, size, kept, isChecked } of remarks) {
      if (at + size > length) return
      const blank = Buffer.alloc(size)
      kept?.copy(blank)
      await file.write(blank, 0, size, at)
      if (!isChecked) continue
      const sum = Buffer.alloc(4)
      sum.writeUInt32BE(crc32(blank, crc32(await read(at - 4, 4))))
      await file.write(sum, 0, 4, at + size)
    }
  } catch (error) {
    // A file that is no whole picture harms nobody.
    if (!(error instanceof RangeError)) throw error
  }
}

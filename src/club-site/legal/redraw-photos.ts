import { unzipSync, zipSync } from 'fflate'
import { shrinkPicture } from '@/core/files/shrink-picture.ts'

/** Enough for a printed page. */
const LONGEST_SIDE = 1920

/** A Word document whose photos don't tell where they were taken: everybody may download it. */
export async function redrawPhotos(file: File): Promise<File> {
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()))
  for (const [name, part] of Object.entries(parts)) {
    if (!/\.jpe?g$/i.test(name)) continue
    const photo = new File([part.slice()], name, { type: 'image/jpeg' })
    // One that can't be read shows nobody anything.
    const redrawn = await shrinkPicture(photo, LONGEST_SIDE).catch(() => new Blob())
    parts[name] = new Uint8Array(await redrawn.arrayBuffer())
  }
  return new File([zipSync(parts).slice()], file.name, { type: file.type })
}

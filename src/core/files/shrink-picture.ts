import { MEGABYTE } from './file-rules.ts'

export interface PictureSize {
  /** Files up to this many bytes stay as they are. */
  above: number
  /** In pixels. */
  longestSide: number
}

/** The measures of a picture whose longer side has this length at most. */
export function fitInto(width: number, height: number, longestSide: number): [width: number, height: number] {
  const longer = Math.max(width, height)
  if (longer <= longestSide) return [width, height]
  const shorten = (side: number) => Math.max(1, Math.floor((side * longestSide) / longer))
  return [shorten(width), shorten(height)]
}

/** The larger the file, the more it may lose. */
export function jpegQuality(bytes: number): number {
  const megabytes = bytes / MEGABYTE
  if (megabytes > 10) return 0.6
  if (megabytes > 5) return 0.7
  return megabytes > 2 ? 0.75 : 0.85
}

/** A photo as small as a screen needs it; the file itself when nothing would be won. */
export async function shrinkPicture(file: File, { above, longestSide }: PictureSize): Promise<File> {
  if (file.size <= above) return file
  const picture = await createImageBitmap(file)
  const canvas = document.createElement('canvas')
  const [width, height] = fitInto(picture.width, picture.height, longestSide)
  Object.assign(canvas, { width, height })
  canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height)
  picture.close()
  const smaller = await new Promise<Blob | null>((encoded) =>
    canvas.toBlob(encoded, 'image/jpeg', jpegQuality(file.size)),
  )
  return smaller && smaller.size < file.size ? new File([smaller], file.name, { type: smaller.type }) : file
}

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

/** Where the largest centred square of a picture lies: from the left, from the top, and its side. */
export function centredSquare(width: number, height: number): [left: number, top: number, side: number] {
  const side = Math.min(width, height)
  return [(width - side) / 2, (height - side) / 2, side]
}

/** The middle of a picture, drawn anew in this size: a logo or an icon, whatever file it came as. */
export async function cutSquare(file: File, size: number): Promise<File> {
  const address = URL.createObjectURL(file)
  try {
    // Unlike bitmaps, it also takes vector files.
    const picture = new Image()
    picture.src = address
    await picture.decode()
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: size, height: size })
    // A vector file may have no measures of its own.
    const { naturalWidth: width = 0, naturalHeight: height = 0 } = picture
    const [left, top, side] = centredSquare(width || size, height || size)
    canvas.getContext('2d')?.drawImage(picture, left, top, side, side, 0, 0, size, size)
    const square = await new Promise<Blob | null>((encoded) => canvas.toBlob(encoded, 'image/png'))
    if (!square) throw new Error('The canvas gave no picture')
    return new File([square], file.name, { type: square.type })
  } finally {
    URL.revokeObjectURL(address)
  }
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

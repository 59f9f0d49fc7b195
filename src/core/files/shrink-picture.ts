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

/** Where a picture lies that fills a square of this size with its middle: from the left, from the top, and its sides. */
function fillSquare(width: number, height: number, size: number): [number, number, number, number] {
  const scale = size / Math.min(width, height)
  return [(size - width * scale) / 2, (size - height * scale) / 2, width * scale, height * scale]
}

async function toFile(canvas: HTMLCanvasElement, name: string, type: string, quality?: number) {
  const picture = await new Promise<Blob | null>((encoded) => canvas.toBlob(encoded, type, quality))
  if (!picture) throw new Error('The canvas gave no picture')
  return new File([picture], name, { type: picture.type })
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
    // A vector file may have no measures of its own: it is drawn whole, as parts of it can't be named.
    const { naturalWidth, naturalHeight } = picture
    canvas
      .getContext('2d')
      ?.drawImage(picture, ...fillSquare(naturalWidth || size, naturalHeight || size, size))
    return await toFile(canvas, file.name, 'image/png')
  } finally {
    URL.revokeObjectURL(address)
  }
}

const isOpaque = ({ data }: ImageData) => data.every((value, index) => index % 4 < 3 || value === 255)

/** A photo as small as a screen needs it; the file itself when nothing would be won. */
export async function shrinkPicture(file: File, { above, longestSide }: PictureSize): Promise<File> {
  if (file.size <= above) return file
  const picture = await createImageBitmap(file)
  const canvas = document.createElement('canvas')
  const [width, height] = fitInto(picture.width, picture.height, longestSide)
  Object.assign(canvas, { width, height })
  const context = canvas.getContext('2d')
  context?.drawImage(picture, 0, 0, width, height)
  picture.close()
  // What shines through would be black in a JPEG.
  const isPhoto = !context || isOpaque(context.getImageData(0, 0, width, height))
  const kind = isPhoto ? 'image/jpeg' : 'image/webp'
  const smaller = await toFile(canvas, file.name, kind, jpegQuality(file.size))
  return smaller.size < file.size ? smaller : file
}

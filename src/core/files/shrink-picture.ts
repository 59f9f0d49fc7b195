import { isCutOff } from './cut-off.ts'
import { MEGABYTE } from './file-rules.ts'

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

/** Unlike bitmaps, images take vector files too, and stand upright in every browser. */
async function openPicture(file: File, draw: (picture: HTMLImageElement) => Promise<File>): Promise<File> {
  if (isCutOff(new DataView(await file.arrayBuffer()))) throw new Error('The picture has no end')
  const address = URL.createObjectURL(file)
  try {
    const picture = new Image()
    picture.src = address
    await picture.decode()
    return await draw(picture)
  } finally {
    URL.revokeObjectURL(address)
  }
}

function createCanvas(width: number, height: number) {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  return [canvas, canvas.getContext('2d')] as const
}

/** The middle of a picture, drawn anew in this size: a logo or an icon, whatever file it came as. */
export const cutSquare = (file: File, size: number): Promise<File> =>
  openPicture(file, (picture) => {
    const [canvas, context] = createCanvas(size, size)
    // A vector file may have no measures of its own: it is drawn whole, as parts of it can't be named.
    const { naturalWidth, naturalHeight } = picture
    context?.drawImage(picture, ...fillSquare(naturalWidth || size, naturalHeight || size, size))
    return toFile(canvas, file.name, 'image/png')
  })

const isOpaque = ({ data }: ImageData) => data.every((value, index) => index % 4 < 3 || value === 255)

/** Drawings of so many bytes keep their clear lines, and may move. */
const SMALL = 500 * 1024

/**
 * A picture as small as a screen needs it. It is always drawn anew: a photo tells where and with what it was taken, and the
 * new one doesn't.
 */
export async function shrinkPicture(file: File, longestSide: number): Promise<File> {
  const isSmall = file.size <= SMALL
  if (isSmall && file.type === 'image/gif') return file
  return openPicture(file, (picture) => {
    const [width, height] = fitInto(picture.naturalWidth, picture.naturalHeight, longestSide)
    const [canvas, context] = createCanvas(width, height)
    context?.drawImage(picture, 0, 0, width, height)
    if (isSmall && file.type === 'image/png') return toFile(canvas, file.name, 'image/png')
    // What shines through would be black in a JPEG.
    const isPhoto = !context || isOpaque(context.getImageData(0, 0, width, height))
    return toFile(canvas, file.name, isPhoto ? 'image/jpeg' : 'image/webp', jpegQuality(file.size))
  })
}

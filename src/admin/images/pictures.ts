import { callFunction } from '@/core/backend/call-function.ts'
import { listFiles, type StoredFile } from '@/core/files/list-files.ts'
import { BACKEND_URL } from '@/core/site/settings.ts'

/** A smaller copy has it at the end of its name. */
const MARK = '_optimized_'
const PICTURES = /\.(jpe?g|png|webp|gif|bmp)$/i
const SHRINKABLE = /\.(jpe?g|png|webp)$/i
/** Players and clubs keep their own pictures there, which are left as they are. */
const NOT_OF_THE_SITE = ['avatars', 'tournament-backgrounds']

interface Shrunk {
  optimizedUrl: string
  /** In per cent. */
  compressionRatio: number
  originalSize: number
  optimizedSize: number
}

export interface SitePicture extends StoredFile {
  id: string
  name: string
  url: string
  /** Of the smaller copy, once there is one. */
  optimizedSize?: number
}

export async function readPictures(): Promise<SitePicture[]> {
  const files = await Promise.all([listFiles('gallery', NOT_OF_THE_SITE), listFiles('testimonials')])
  const pictures = files.flat().filter(({ path }) => PICTURES.test(path))
  const copies = new Map(pictures.map((file) => [`${file.bucket}/${file.path}`, file.size]))
  return pictures
    .filter(({ path }) => !path.includes(MARK))
    .map((file) => ({
      ...file,
      id: `${file.bucket}_${file.path}`,
      name: file.path.split('/').at(-1) ?? file.path,
      url: `${BACKEND_URL}/storage/v1/object/public/${file.bucket}/${encodeURI(file.path)}`,
      optimizedSize: copies.get(`${file.bucket}/${file.path.replace(/\.\w+$/, '')}${MARK}.webp`),
    }))
}

/** Whether it still waits for its smaller copy. */
export const canOptimize = ({ path, optimizedSize }: SitePicture) =>
  optimizedSize === undefined && SHRINKABLE.test(path)

export const optimizePicture = ({ url, bucket, path }: SitePicture) =>
  callFunction<Shrunk>('optimize-images', { imageUrl: url, bucket, path }, { limitMs: 60_000 })

import type { Readable } from 'node:stream'
import type { Incoming } from '../http/exchange.ts'

export interface Upload {
  /** As it arrives; fails when the request is no upload. */
  content: AsyncIterable<Buffer>
  /** This and the next are known once the content has been read. */
  type: string
  /** Seconds for which a browser may keep the file without asking. */
  cacheSeconds: number
}

export class Unreadable extends Error {}

/** The client sends a form with the file as its last part, or the file itself with headers. */
export function readUpload({ headers, source }: Incoming): Upload {
  const type = headers['content-type'] ?? ''
  const upload = { type: bare(type), cacheSeconds: seconds(headers['cache-control']) }
  const pieces = (source as Readable).iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>
  if (!type.startsWith('multipart/form-data')) return { ...upload, content: pieces }
  const boundary = /;\s*boundary="?([^";]+)/i.exec(type)?.[1] ?? ''
  return Object.assign(upload, { content: readForm(pieces, boundary, upload) })
}

/** The fields before the file are a few numbers. */
const LONGEST_BEGINNING = 16 * 1024
const FILE_PART = /\r\ncontent-disposition:[^\r\n]*;\s*filename\*?=[^\r\n]*\r\n(?:[^\r\n]+\r\n)*\r\n/i

/** The content of the file in a form, without the mark at its end, of which a piece may bring only a part. */
async function* readForm(pieces: AsyncIterable<Buffer>, boundary: string, upload: Omit<Upload, 'content'>) {
  const mark = `\r\n--${boundary}--`
  let kept = Buffer.alloc(0)
  let isInFile = false
  for await (const piece of pieces) {
    kept = Buffer.concat([kept, piece])
    if (!isInFile) {
      const beginning = kept.toString('latin1', 0, LONGEST_BEGINNING)
      const part = FILE_PART.exec(beginning)
      if (!part && kept.length > LONGEST_BEGINNING) break
      if (!part) continue
      isInFile = true
      upload.type = bare(/\r\ncontent-type:([^\r\n]*)/i.exec(part[0])?.[1] ?? '')
      upload.cacheSeconds = seconds(/name="cacheControl"\r\n\r\n(\d+)/.exec(beginning)?.[1])
      kept = kept.subarray(part.index + part[0].length)
    }
    const safe = Math.max(0, kept.length - mark.length - '\r\n'.length)
    yield kept.subarray(0, safe)
    kept = kept.subarray(safe)
  }
  const end = isInFile ? kept.lastIndexOf(mark) : -1
  if (end < 0) throw new Unreadable('The form holds no file')
  yield kept.subarray(0, end)
}

const bare = (type: string) => type.split(';')[0]?.trim().toLowerCase() || 'application/octet-stream'

const seconds = (text: string | undefined) => Number(/\d+/.exec(text ?? '')?.[0] ?? 3600)

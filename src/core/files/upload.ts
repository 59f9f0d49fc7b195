import { backendNow } from '../backend/backend-time.ts'
import { asSignedIn, headersOf } from '../backend/callers.ts'
import { isOnline, unreachable } from '../backend/connection.ts'
import { fetchBackend } from '../backend/fetch-backend.ts'
import { startStopwatch } from '../device/clocks.ts'
import { BACKEND_URL } from '../site/settings.ts'
import { Refused } from '../writing/write.ts'
import { type FileRules, filePath, PICTURES, refuseFile } from './file-rules.ts'
import { cutSquare, shrinkPicture } from './shrink-picture.ts'

/** Where a file goes, and what may go there. */
export interface FilePlace {
  bucket: 'gallery' | 'testimonials' | 'club-pwa-icons' | 'legal-docs'
  folder: string
  /** How the stored file's name begins; with the time, unless somebody's id says more. */
  prefix?: string
  /** Pictures of up to 5 MB, if nothing else is said. */
  rules?: FileRules
  /** Pictures are made as small as this, in pixels; with 1920 if nothing else is said. */
  longestSide?: number
  /** Logos and icons: the picture's middle as a square of so many pixels. */
  square?: number
}

interface Sending {
  /** From 0 to 1. */
  onProgress?: (share: number) => void
  signal?: AbortSignal
}

/** Stores a file under a new name; the row that shows it keeps the address that this gives. */
export async function uploadFile(chosen: File, place: FilePlace, sending: Sending = {}): Promise<string> {
  const { bucket, folder, prefix = String(backendNow()), rules = PICTURES } = place
  const isPhoto = isHeic(chosen) && 'image/jpeg' in rules.kinds
  const isPicture = isPhoto || chosen.type.startsWith('image/')
  // What is made smaller first may be of any size.
  if (!isPhoto) refuse(refuseFile({ type: chosen.type, size: isPicture ? 0 : chosen.size }, rules))
  const file = isPicture ? await redraw(chosen, place) : chosen
  refuse(refuseFile(file, rules))
  const path = filePath(folder, prefix, Math.random(), String(rules.kinds[file.type]))
  await send(file, `${bucket}/${path}`, sending)
  return addressOf(`${bucket}/${path}`)
}

/** Another device may reach the same server by another address. */
const addressOf = (path: string) =>
  `${BACKEND_URL === location.origin ? '' : BACKEND_URL}/storage/v1/object/public/${encodeURI(path)}`

/** As iPhones store photos. Some browsers read them; what these draw anew is a JPEG. */
const isHeic = ({ type, name }: File) => /hei[cf]$/i.test(type || name)

const redraw = (file: File, { square, longestSide = 1920 }: FilePlace) =>
  (square ? cutSquare(file, square) : shrinkPicture(file, longestSide)).catch(() => {
    throw new Refused(
      isHeic(file)
        ? 'Этот браузер не читает фото в формате HEIC. Сохраните его как JPEG'
        : 'Не удалось прочитать изображение',
    )
  })

function refuse(reason: string | undefined) {
  if (reason) throw new Refused(reason)
}

/** After such a silence the file may be there, and only its answer is missing. */
const QUIET_MS = 5000
/** What the browser calls sent may still be on its way, over the slowest line that is worth waiting for: letters in a millisecond. */
const SLOWEST = 50
/** A connection that moves nothing for so long is gone. */
const STALLED_MS = 30_000
/** What is lost sooner is sent once more. */
const SOON_MS = 16_000
const A_YEAR_S = 31_536_000

/** Nobody else uses its name, so whatever stands there is this file. */
const isStored = (path: string) =>
  fetchBackend(addressOf(path), { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

async function send(file: File, path: string, sending: Sending) {
  const form = new FormData()
  form.append('cacheControl', String(A_YEAR_S))
  form.append('', file)
  const waited = startStopwatch()
  for (;;) {
    const { status } = await asSignedIn((token) => post(form, file.size, path, token, sending))
    sending.signal?.throwIfAborted()
    // An earlier try of the browser or of this loop has come through.
    if ((status >= 200 && status < 300) || status === 409) return
    if (status) throw new Refused(REFUSALS[status] ?? 'Хранилище файлов не приняло файл. Попробуйте ещё раз')
    if (await isStored(path)) return
    if (!isOnline() || waited() > SOON_MS) throw unreachable()
  }
}

/** With a request that can tell how far it is. The status is 0 where no answer came. */
function post(form: FormData, size: number, path: string, token: string, { onProgress, signal }: Sending) {
  signal?.throwIfAborted()
  return new Promise<{ status: number }>((answered) => {
    const request = new XMLHttpRequest()
    const stop = () => request.abort()
    let stalling: ReturnType<typeof setTimeout> | undefined
    let asking: ReturnType<typeof setTimeout> | undefined
    const moved = () => {
      clearTimeout(stalling)
      clearTimeout(asking)
      stalling = setTimeout(stop, Math.min(QUIET_MS + size / SLOWEST, STALLED_MS))
      asking = setTimeout(async () => (await isStored(path)) && stop(), QUIET_MS)
    }
    signal?.addEventListener('abort', stop)
    request.upload.onprogress = ({ loaded, total }) => {
      moved()
      onProgress?.(loaded / total)
    }
    request.onloadend = () => {
      clearTimeout(stalling)
      clearTimeout(asking)
      signal?.removeEventListener('abort', stop)
      answered({ status: statusOf(request) })
    }
    request.open('POST', `${BACKEND_URL}/storage/v1/object/${path}`)
    for (const [name, value] of Object.entries(headersOf(token))) request.setRequestHeader(name, value)
    moved()
    request.send(form)
  })
}

const REFUSALS: Record<number, string> = {
  401: 'Войдите в систему, чтобы загружать файлы',
  403: 'Недостаточно прав',
  413: 'Файл слишком большой',
  415: 'Файлы такого вида не принимаются',
  429: 'За день сохранено слишком много файлов. Продолжите завтра',
}

/**
 * The storage answers 400 to everything and keeps its reason in the body, where a refused session is a 403, too. A proxy that doesn't
 * reach it, or the network of a hotel, answers with a page: then it is 0, as without an answer.
 */
function statusOf({ status, responseText }: XMLHttpRequest): number {
  if (responseText.startsWith('<') && status !== 413) return 0
  const reason = Number(/"statusCode":\s*"?(\d+)/.exec(responseText)?.[1] ?? status)
  return reason === 403 && !responseText.includes('row-level security') ? 401 : reason
}

/*
 * Replaces a stored picture with a smaller WebP copy at an administrator's request. The picture is
 * downloaded, re-encoded in a worker thread and uploaded beside the original. Only then are stored
 * addresses switched to the copy, so a failure before that leaves them pointing at the original,
 * which is not deleted here.
 */
import { Worker } from 'node:worker_threads'
import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'

const BUCKETS = new Set(['gallery', 'testimonials'])
const KINDS: Record<string, string> = { jpg: 'jpg', jpeg: 'jpg', png: 'png', webp: 'webp' }
const LONGEST_MS = 45_000

/** Stores a smaller copy of a picture beside it and lets the site's pages show that one. */
async function optimizeImages(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const body = await readJson(request)
  const [bucket, path] = [text(body.bucket), text(body.path)]
  // For `a/b.photo.JPG` the name is `a/b.photo` and the ending `JPG`, since the split falls at the
  // last dot. A path without an ending, or one that begins with a dot, leaves both empty and is
  // refused below.
  const [, name = '', ending = ''] = /^([^.].*)\.(\w+)$/.exec(path) ?? []
  const kind = KINDS[ending.toLowerCase()]
  if (!BUCKETS.has(bucket) || !name || path.includes('..')) return refuse(400, 'Такого изображения нет')
  if (!kind) return refuse(400, 'Сжимаются только JPG, PNG и WEBP')

  const files = serviceClient().storage.from(bucket)
  const { data: file } = await files.download(path)
  if (!file) return refuse(404, 'Такого изображения нет')
  const smaller = await shrink(kind, await file.arrayBuffer()).catch(() => null)
  if (!smaller) return refuse(400, 'Изображение не читается')
  // An equal size is refused too, so the ratio below is never negative: 1000 bytes made into 250
  // give 75.
  if (smaller.byteLength >= file.size) return refuse(400, 'Меньше оно уже не станет')

  const smallerPath = `${name}_optimized_.webp`
  const { error } = await files.upload(smallerPath, smaller, {
    contentType: 'image/webp',
    cacheControl: '31536000',
    upsert: true,
  })
  if (error) throw error
  await unwrap(
    serviceClient().rpc('replace_picture_address', {
      p_before: `/storage/v1/object/public/${bucket}/${encodeURI(path)}`,
      p_after: `/storage/v1/object/public/${bucket}/${encodeURI(smallerPath)}`,
    }),
  )
  return reply({
    success: true,
    optimizedUrl: files.getPublicUrl(smallerPath).data.publicUrl,
    compressionRatio: Math.round((1 - smaller.byteLength / file.size) * 100),
    originalSize: file.size,
    optimizedSize: smaller.byteLength,
  })
}

export default once(optimizeImages)

/**
 * Settles on whichever comes first: the worker's message, its error or its exit. The caller turns
 * a rejection into an unreadable picture.
 */
function shrink(kind: string, bytes: ArrayBuffer): Promise<ArrayBuffer> {
  return new Promise((done, failed) => {
    const worker = new Worker(new URL('./shared/shrink-picture.mjs', import.meta.url), {
      workerData: { kind, bytes },
      execArgv: [],
      resourceLimits: { maxOldGenerationSizeMb: 512 },
    })
    const timer = setTimeout(() => worker.terminate(), LONGEST_MS)
    worker.on('message', done)
    worker.on('error', failed)
    // Terminating on timeout ends here as well. After a message this rejection does nothing,
    // because the promise is already settled.
    worker.on('exit', () => {
      clearTimeout(timer)
      failed(new Error('The picture took too long'))
    })
  })
}

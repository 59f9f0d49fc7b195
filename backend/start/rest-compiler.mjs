// What makes JavaScript of the sources runs beside them and stirs every second, needed or not: it ends soon after the
// last file, and begins again with the next.
import { createRequire, register } from 'node:module'
import { isMainThread } from 'node:worker_threads'

const tsx = createRequire(import.meta.url).resolve('tsx')
const { stop } = createRequire(tsx)('esbuild')
const PATIENCE_MS = 5000

let loading = 0
let timer

export async function load(url, context, next) {
  loading++
  clearTimeout(timer)
  try {
    return await next(url, context)
  } finally {
    if (!--loading) timer = setTimeout(stop, PATIENCE_MS)
  }
}

if (isMainThread) register(import.meta.url)

// The compiler of the sources is a process of its own that wakes every second, needed or not. So it is stopped soon after
// the last file; the next file starts it again.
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

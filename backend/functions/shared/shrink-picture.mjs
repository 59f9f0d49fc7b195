// Runs in a thread of its own: a large picture takes seconds, and the tables' clocks must not wait for it.
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { parentPort, workerData } from 'node:worker_threads'
import { simd } from 'wasm-feature-detect'

const QUALITY = 78

const require = createRequire(import.meta.url)
const codec = async (file) => WebAssembly.compile(await readFile(require.resolve(`@jsquash/${file}`)))

/** Browsers bring it along, and the codecs rely on it. */
globalThis.ImageData ??= class {
  constructor(data, width, height) {
    Object.assign(this, { data, width, height })
  }
}

const readers = {
  async jpg(bytes) {
    const jpeg = await import('@jsquash/jpeg/decode.js')
    await jpeg.init(await codec('jpeg/codec/dec/mozjpeg_dec.wasm'))
    return jpeg.default(bytes, { preserveOrientation: true })
  },
  async png(bytes) {
    const png = await import('@jsquash/png/decode.js')
    await png.init(await codec('png/codec/pkg/squoosh_png_bg.wasm'))
    return png.default(bytes)
  },
  async webp(bytes) {
    const webp = await import('@jsquash/webp/decode.js')
    await webp.init(await codec('webp/codec/dec/webp_dec.wasm'))
    return webp.default(bytes)
  },
}

const picture = await readers[workerData.kind](workerData.bytes)
const webp = await import('@jsquash/webp/encode.js')
await webp.init(await codec(`webp/codec/enc/webp_enc${(await simd()) ? '_simd' : ''}.wasm`))
parentPort.postMessage(await webp.default(picture, { quality: QUALITY }))

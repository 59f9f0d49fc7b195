import type { IncomingHttpHeaders } from 'node:http'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const encoders: Record<string, (body: Uint8Array, effort: number) => Promise<Uint8Array>> = {
  br: (body, effort) =>
    promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: effort } }),
  gzip: (body, effort) => promisify(gzip)(body, { level: effort }),
}

const compressible = /^text\/|json|javascript|xml|wasm|ttf/

/** The best encoding that the caller understands; empty where the content would not shrink. */
export function chooseEncoding(type: string, headers: IncomingHttpHeaders): string {
  const accepted = String(headers['accept-encoding'] ?? '')
  return compressible.test(type) ? (Object.keys(encoders).find((name) => accepted.includes(name)) ?? '') : ''
}

/** `effort` 1 takes under a millisecond for an answer; 9 is for what is compressed once and sent often. */
export async function compress(body: Uint8Array, encoding: string, effort: 1 | 9): Promise<Uint8Array> {
  return encoders[encoding]?.(body, effort) ?? body
}

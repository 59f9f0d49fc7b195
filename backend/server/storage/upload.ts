import type { Incoming } from '../exchange.ts'

export interface Upload {
  content: Buffer
  type: string
  /** Seconds for which a browser may keep the file without asking. */
  cacheSeconds: number
}

/** The client sends a form with the file as its nameless part, or the file itself with headers. */
export async function readUpload({ headers, body }: Incoming): Promise<Upload | null> {
  const type = headers['content-type'] ?? ''
  const seconds = (text: unknown) => Number(/\d+/.exec(String(text ?? ''))?.[0] ?? 3600)
  if (!type.startsWith('multipart/form-data'))
    return { content: body, type: bare(type), cacheSeconds: seconds(headers['cache-control']) }
  const sent = new Response(new Uint8Array(body), { headers: { 'content-type': type } })
  const form = await sent.formData().catch(() => null)
  const file = [...(form?.values() ?? [])].find((value) => value instanceof Blob)
  if (!form || !file) return null
  return {
    content: Buffer.from(await file.arrayBuffer()),
    type: bare(file.type),
    cacheSeconds: seconds(form.get('cacheControl')),
  }
}

const bare = (type: string) => type.split(';')[0]?.trim().toLowerCase() || 'application/octet-stream'

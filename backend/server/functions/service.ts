import { readdir } from 'node:fs/promises'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { type Incoming, isUnreadable, json, type Outgoing, Refusal, type Service } from '../http/exchange.ts'
import { createFairQueue } from '../limits/fair-queue.ts'
import { askerOf } from '../limits/peers.ts'

type WebFunction = (request: Request) => Promise<Response>

const functionsFolder = fileURLToPath(new URL('../../functions/', import.meta.url))
const TIME_LIMIT = 60_000
/**
 * They mostly wait for others, so each function has places of its own: who hangs in one keeps nobody from another. A hall's
 * players, who all ask for a code before they have accounts, count as one visitor.
 */
const AT_A_TIME = { each: 4, visitors: 30, line: 45, all: 60 }
/** Opened by their address, or called by Telegram with a secret. All others need a key or an access token. */
const pages = new Set(['local-provider', 'local-telegram', 'telegram-webhook'])

/** Runs the files of `backend/functions` the way a hosted service does: one web request in, one answer out. */
export function createFunctionsService(): Service {
  const loaded = new Map<string, { answer: WebFunction; queue: ReturnType<typeof createFairQueue> }>()

  async function load(name: string) {
    const known = loaded.get(name)
    if (known) return known
    // Looked up, not put together: no name from outside becomes a path, and none names a test.
    const file = (await readdir(functionsFolder)).find(
      (entry) => /^[\w-]+\.ts$/.test(entry) && entry === `${name}.ts`,
    )
    if (!file) return null
    const module: { default: WebFunction } = await import(
      /* @vite-ignore */ pathToFileURL(functionsFolder + file).href
    )
    const found = { answer: module.default, queue: createFairQueue(AT_A_TIME) }
    loaded.set(name, found)
    return found
  }

  return async (incoming) => {
    const name = incoming.path.split('/')[0] ?? ''
    const found = await load(name)
    if (!found) return json(404, { code: '404', message: 'Function not found' })
    if (!incoming.headers.authorization && !pages.has(name))
      return json(401, { code: 401, message: 'Missing authorization header' })
    const run = async () => toOutgoing(await withinTime(found.answer(toRequest(incoming))))
    try {
      return await found.queue(askerOf(incoming.caller), run)
    } catch (error) {
      if (error instanceof Refusal) throw error
      if (isUnreadable(error))
        return json(400, { code: '400', message: 'The request holds a value that cannot be read' })
      const { code, status, message } = error as { code?: string; status?: number; message?: string }
      // Pages would try a failure again.
      if (status === 507) return json(429, { success: false, error: message })
      // That the database is away is said once, for all.
      if (code !== 'PGRST000') console.error(`[Functions] ${name} failed:`, error)
      return json(500, { code: '500', message: 'The function failed' })
    }
  }
}

function toRequest({ method, path, query, headers, body, origin, peer }: Incoming): Request {
  const kept = Object.entries(headers).flatMap(([name, value]): [string, string][] =>
    value === undefined || name === 'host' || name === 'connection' ? [] : [[name, String(value)]],
  )
  const search = query.size ? `?${query}` : ''
  return new Request(`${origin}/functions/v1/${path}${search}`, {
    method,
    headers: [...kept.filter(([name]) => name !== 'x-forwarded-for'), ['x-forwarded-for', peer]],
    body: method === 'GET' || method === 'HEAD' ? undefined : new Uint8Array(body),
  })
}

async function toOutgoing(response: Response): Promise<Outgoing> {
  return {
    status: response.status,
    headers: Object.fromEntries(response.headers),
    body: new Uint8Array(await response.arrayBuffer()),
  }
}

async function withinTime<T>(work: Promise<T>): Promise<T> {
  let timer: NodeJS.Timeout | undefined
  const expired = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`no answer within ${TIME_LIMIT / 1000} s`)), TIME_LIMIT)
  })
  return Promise.race([work, expired]).finally(() => clearTimeout(timer))
}

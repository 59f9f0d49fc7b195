import { Agent, type IncomingMessage, type OutgoingHttpHeaders, request } from 'node:http'
import { gunzipSync } from 'node:zlib'

/** All who are here come over one Wi-Fi. */
export const LINE = { 'x-forwarded-for': '203.0.113.7' }
/** Nobody looks at a page that stands still for longer. */
const PATIENCE_MS = 60_000

/** What refusals are counted by. */
const placeOf = ({ pathname }: URL) =>
  /^\/(built|assets)\//.test(pathname)
    ? "the application's files"
    : pathname.replace(/^\/rest\/v1\//, '').replace(/[\da-f]{8}-[\w-]+/g, '…')

/** The reason of a refusal, in whichever way a service gives it. */
function reasonOf(text: string) {
  try {
    const { message, msg, error } = JSON.parse(text)
    return message ?? msg ?? error
  } catch {
    return text.slice(0, 80)
  }
}

interface Parcel {
  method: string
  headers?: OutgoingHttpHeaders
  body?: string | Buffer | null
}

/** Most answers are only waited for. */
interface Answer {
  read(): string
}

/**
 * The client that comes with Node takes three times as long as the server whose answers it brings. Idle connections are left
 * before the server ends them.
 */
const agent = new Agent({ keepAlive: true, timeout: 30_000 })

export type Ask = ReturnType<ReturnType<typeof createAsking>['askAs']>

/** Sends what a crowd asks, and counts how long answers take and what is refused. */
export function createAsking(url: string, anonKey: string) {
  const count = { refused: new Map<string, number>(), waits: [] as number[] }
  function note(refusal: string) {
    count.refused.set(refusal, (count.refused.get(refusal) ?? 0) + 1)
  }

  /** What is refused is counted, and answers null. */
  async function send(path: string, { body, ...parcel }: Parcel): Promise<Answer | null> {
    const since = performance.now()
    const address = new URL(path, `${url}/rest/v1/`)
    const headers = { ...LINE, apikey: anonKey, 'accept-encoding': 'gzip', ...parcel.headers }
    const options = { ...parcel, headers, agent, signal: AbortSignal.timeout(PATIENCE_MS) }
    try {
      const answer = await new Promise<IncomingMessage>((done, failed) => {
        request(address, options, done)
          .on('error', failed)
          .end(body ?? undefined)
      })
      const content = Buffer.concat(await answer.toArray())
      count.waits.push(performance.now() - since)
      const read = () =>
        (answer.headers['content-encoding'] === 'gzip' ? gunzipSync(content) : content).toString()
      if (String(answer.statusCode).startsWith('2')) return { read }
      note(`${placeOf(address)}: ${answer.statusCode} ${reasonOf(read())}`)
    } catch (error) {
      note(`${placeOf(address)}: ${error}`)
    }
    return null
  }

  return {
    count,
    note,
    send,
    /**
     * Sends requests as an account or, without a token, as a visitor. Paths are those of tables and procedures, or begin with
     * a stroke.
     */
    askAs:
      (token = anonKey) =>
      async <T>(path: string, body?: object, method = body ? 'POST' : 'GET'): Promise<T | null> => {
        const form = body instanceof FormData ? new Response(body) : undefined
        const sent = await send(path, {
          method,
          headers: {
            authorization: `Bearer ${token}`,
            'content-type': form?.headers.get('content-type') ?? 'application/json',
          },
          body: form ? Buffer.from(await form.arrayBuffer()) : body && JSON.stringify(body),
        })
        const text = sent?.read()
        const answer = text ? JSON.parse(text) : null
        if (answer?.success !== false) return answer
        note(`${path.split('?')[0]}: ${answer.error}`)
        return null
      },
  }
}

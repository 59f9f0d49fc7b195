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
    return text.slice(0, 200)
  }
}

export type Asking = ReturnType<typeof createAsking>
export type Ask = ReturnType<Asking['askAs']>

/** Sends what a crowd asks, and counts how long answers take and what is refused. */
export function createAsking(url: string, anonKey: string) {
  const count = { refused: new Map<string, number>(), waits: [] as number[] }
  function note(refusal: string) {
    count.refused.set(refusal, (count.refused.get(refusal) ?? 0) + 1)
  }

  /** What is refused is counted, and answers null. */
  async function send(path: string, init: RequestInit): Promise<ArrayBuffer | null> {
    const since = performance.now()
    const address = new URL(path, `${url}/rest/v1/`)
    const place = placeOf(address)
    try {
      const headers = { ...LINE, apikey: anonKey, ...(init.headers as Record<string, string>) }
      const answer = await fetch(address, { ...init, headers, signal: AbortSignal.timeout(PATIENCE_MS) })
      const content = await answer.arrayBuffer()
      count.waits.push(performance.now() - since)
      if (answer.ok) return content
      note(`${place}: ${answer.status} ${reasonOf(Buffer.from(content).toString())}`)
    } catch (error) {
      note(`${place}: ${(error as Error).cause ?? error}`)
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
        const isFile = body instanceof FormData
        const type = isFile ? undefined : { 'content-type': 'application/json' }
        const content = await send(path, {
          method,
          headers: { authorization: `Bearer ${token}`, ...type },
          body: isFile ? body : body && JSON.stringify(body),
        })
        const answer = content?.byteLength ? JSON.parse(Buffer.from(content).toString()) : null
        if (answer?.success !== false) return answer
        note(`${path.split('?')[0]}: ${answer.error}`)
        return null
      },
  }
}

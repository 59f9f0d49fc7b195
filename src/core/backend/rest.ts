/*
 * Calls the backend's REST interface: the exported functions choose method, path and headers, and
 * `request` adds the token and a time limit, sends it all through `fetchBackend` and turns a bad
 * status into an error. What comes back is parsed as JSON, except after a deletion.
 */
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { getBestAccessToken } from './access-token.ts'
import { fetchBackend } from './fetch-backend.ts'

/**
 * Covers the repeats too: `fetchBackend` sets no limit of its own for a keyed change that brings a
 * signal.
 */
const TIME_LIMIT_MS = 8000

export interface WrittenRows {
  /** Columns to answer with. */
  select?: string
  /** Answer one object; no row is then an error. */
  single?: boolean
}

/**
 * Where `AbortSignal.timeout` is missing, a timer aborts with the same kind of `TimeoutError`, so
 * callers see no difference.
 */
export function timeoutSignal(ms: number): AbortSignal {
  if (typeof AbortSignal.timeout === 'function') return AbortSignal.timeout(ms)
  const controller = new AbortController()
  setTimeout(
    () => controller.abort(new DOMException('The operation was aborted due to timeout', 'TimeoutError')),
    ms,
  )
  return controller.signal
}

export const getRestToken = () => getBestAccessToken()

/** Without a user's token the public key alone marks an anonymous caller. */
export function buildRestHeaders(token: string | null): Record<string, string> {
  return {
    apikey: BACKEND_ANON_KEY,
    Accept: 'application/json',
    'Content-Type': 'application/json',
    ...(token && { Authorization: `Bearer ${token}` }),
  }
}

interface Call {
  /** How an error names the call. */
  title: string
  method: string
  path: string
  body?: unknown
  headers?: Record<string, string>
  limit?: number
}

async function request({ title, method, path, body, headers, limit = TIME_LIMIT_MS }: Call) {
  // A call's own headers come last, so `single` can replace `Accept`. An undefined body is left
  // out, while null is sent as JSON.
  const response = await fetchBackend(`${BACKEND_URL}/rest/v1/${path}`, {
    method,
    headers: { ...buildRestHeaders(getRestToken()), ...headers },
    body: body === undefined ? undefined : JSON.stringify(body),
    signal: timeoutSignal(limit),
  })
  if (!response.ok) throw new Error(`${title} failed: ${response.status} ${await response.text()}`)
  return response
}

/**
 * Without `Prefer` the backend would answer a write with no rows, and there would be nothing to
 * parse.
 */
const writtenRows = (single?: boolean) => ({
  Prefer: 'return=representation',
  ...(single && { Accept: 'application/vnd.pgrst.object+json' }),
})

export async function restGet<T = Record<string, unknown>[]>(path: string, limit?: number): Promise<T> {
  return (await request({ title: `GET ${path}`, method: 'GET', path, limit })).json()
}

export async function restPost<T = Record<string, unknown>[]>(
  table: string,
  body: unknown,
  { select, single }: WrittenRows = {},
): Promise<T> {
  // `table` must bring no query of its own: with `select` 'id', 'tournaments' becomes
  // 'tournaments?select=id'.
  const path = select ? `${table}?select=${select}` : table
  const headers = writtenRows(single)
  return (await request({ title: `POST ${table}`, method: 'POST', path, body, headers })).json()
}

/** No changed row in the answer means that the change was refused. */
export async function restPatch<T = Record<string, unknown>[]>(
  path: string,
  body: unknown,
  { single }: WrittenRows = {},
): Promise<T> {
  // With `single`, a refused change throws; without it, the answer is an empty list that the
  // caller has to check.
  const headers = writtenRows(single)
  return (await request({ title: `PATCH ${path}`, method: 'PATCH', path, body, headers })).json()
}

export async function restDelete(path: string): Promise<void> {
  // A filter that matches no row passes without an error.
  await request({ title: `DELETE ${path}`, method: 'DELETE', path })
}

export async function restRpc<T = unknown>(name: string, args: Record<string, unknown> = {}): Promise<T> {
  // The name matters: `get_` or `find_` at its start makes `fetchBackend` treat the call as a read
  // and repeat it without a key.
  const response = await request({ title: `RPC ${name}`, method: 'POST', path: `rpc/${name}`, body: args })
  const text = await response.text()
  // A procedure that returns nothing has an empty body, on which `JSON.parse` would throw.
  return (text ? JSON.parse(text) : null) as T
}

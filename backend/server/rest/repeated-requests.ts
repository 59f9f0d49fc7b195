import { createHash } from 'node:crypto'
import type { Run } from '../database/database.ts'
import type { Incoming } from '../http/exchange.ts'

/**
 * The name of a change that may come again, as its answer can be lost. The key alone opens nothing: what somebody else sends
 * under it, or to another address, is another request.
 */
export function nameRequest(
  incoming: Incoming,
  key: unknown = incoming.headers['idempotency-key'],
): string | undefined {
  const { method, path, query, body, caller } = incoming
  if (!key) return undefined
  const { role, sub } = caller.claims
  const hash = createHash('md5').update(JSON.stringify([key, role, sub, method, path, `${query}`]))
  return hash.update(body).digest('hex')
}

/** What was answered the first time, where that is kept. */
export async function readFirstAnswer(run: Run, request: string): Promise<(string | null)[] | null> {
  const { rows } = await run<{ answer: (string | null)[] | null }>(
    'select answer from app.done_requests where key = $1',
    [request],
  )
  return rows[0]?.answer ?? null
}

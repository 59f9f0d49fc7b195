/*
 * Puts one request through the REST service several times and compares two things: how many
 * transactions left a trace in watch.changes, and whether the answers are all alike. An empty list
 * means that the call was done exactly once and told the same story each time.
 */
import { randomUUID } from 'node:crypto'
import type { Caller, Database } from '../../server/database/database.ts'
import { createRestService } from '../../server/rest/service.ts'
import type { SentCall } from './calls.ts'
import type { Chance } from './chance.ts'

/**
 * Counts and empties in one statement, so the next call starts from nothing. A transaction that
 * changed many rows counts once.
 */
const TIMES =
  'with noted as (delete from watch.changes returning tx) select count(distinct tx) as times from noted'

/** Sends calls as a page does whose answers get lost: two or three times under one key. Each tells what is wrong with what came of it. */
export function createBadLine(database: Database) {
  const answer = createRestService({ database })
  return async ({ request }: SentCall, caller: Caller, chance: Chance): Promise<string[]> => {
    const { method, path, query = {}, body } = request
    const key = randomUUID()
    const send = async () => {
      const { status, body: answered = '' } = await answer({
        method,
        path,
        query: new URLSearchParams(query),
        headers: {
          'idempotency-key': key,
          ...('on_conflict' in query && { prefer: 'resolution=merge-duplicates' }),
        },
        body: Buffer.from(body ? JSON.stringify(body) : ''),
        caller,
        peer: '',
        origin: '',
        isGone: () => false,
        insistOnDisk: async () => {},
      })
      return `${status} ${answered}`
    }
    // In half of the cases one sending is finished before the other two, which then find a known
    // key; otherwise two race for a new one.
    const first = chance.is(50) ? [await send()] : []
    const answers = [...first, ...(await Promise.all([send(), send()]))]
    const { rows } = await database.run<{ times: number }>(TIMES)
    // Zero transactions are reported too, so the call has to be one that changes something.
    if (rows[0]?.times === 1 && new Set(answers).size === 1) return []
    const asked = `${method} ${path} ${JSON.stringify(body ?? query)}`
    return [`${asked} was done ${rows[0]?.times} times and answered with ${answers.join(' / ')}`]
  }
}

import { createHash } from 'node:crypto'
import type { Caller } from '../database/database.ts'
import type { Incoming } from '../http/exchange.ts'
import { createUsage } from '../limits/usage.ts'

/** A change that may come again, as its answer can be lost. */
export interface Repeatable {
  /** The name under which the database knows it. */
  request: string
  /** How long an answer is kept for that, in letters. */
  most: number
}

/** Of one answer, and of all that an account and its line have got lately. Who wants more only hears that it has been done. */
const LONGEST = 256 * 1024
const OWN = 1024 * 1024
const LINE = 20 * OWN

/** By the keys that changes bring along. */
export function createRepeatables() {
  const kept = createUsage()
  const ownName = ({ claims, line }: Caller) => `account ${claims.sub ?? line}`
  const lineName = ({ line }: Caller) => `line ${line}`

  return {
    /** The key alone opens nothing: what somebody else sends under it, or to another address, is another request. */
    find({ method, path, query, headers, body, caller }: Incoming): Repeatable | undefined {
      const key = headers['idempotency-key']
      if (!key) return undefined
      const { role, sub } = caller.claims
      const hash = createHash('md5').update(JSON.stringify([key, role, sub, method, path, `${query}`]))
      const left = Math.min(LONGEST, OWN - kept.of(ownName(caller)), LINE - kept.of(lineName(caller)))
      return { request: hash.update(body).digest('hex'), most: Math.max(0, left) }
    },
    keep(caller: Caller, { length }: string) {
      kept.add(ownName(caller), length)
      kept.add(lineName(caller), length)
    },
  }
}

/** What was answered the first time, from the refusal of the second. */
export function findFirstAnswer(error: unknown): (string | null)[] | undefined {
  const { code, detail } = error as { code?: string; detail?: string }
  return code === 'PT425' && detail ? JSON.parse(detail) : undefined
}

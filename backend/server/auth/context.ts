import type { Database } from '../database/database.ts'
import type { Incoming, Outgoing, Resources } from '../http/exchange.ts'
import { type Browsers, createBrowsers } from './browsers.ts'
import { createProofLetters, type ProofLetters } from './proof-letters.ts'
import { createQuotas, type Quotas } from './quotas.ts'
import { createAddressFinder } from './return-addresses.ts'
import { createSessions, type Sessions } from './sessions.ts'

export type Body = Record<string, unknown>
export type Handler = (incoming: Incoming, body: Body) => Promise<Outgoing>

/** What the handlers of accounts and sessions have in common. */
export interface AuthContext {
  database: Database
  sessions: Sessions
  quotas: Quotas
  dailyQuotas: Quotas
  browsers: Browsers
  letters: ProofLetters
  findAddresses: ReturnType<typeof createAddressFinder>
  /** Whether an address must be confirmed before its account is let in. */
  confirmsFirst(): boolean
}

export function createAuthContext(resources: Resources): AuthContext {
  const { database } = resources
  const quotas = createQuotas()
  const dailyQuotas = createQuotas(24 * 60)
  const findAddresses = createAddressFinder(resources)
  return {
    database,
    quotas,
    dailyQuotas,
    findAddresses,
    browsers: createBrowsers(resources),
    sessions: createSessions(resources, quotas),
    letters: createProofLetters({ database, quotas, dailyQuotas, findAddresses }),
    // A club without a mail sender would otherwise lock its own players out.
    confirmsFirst: () =>
      (process.env.EMAIL_CONFIRMATION || (process.env.MAIL_WEBHOOK_URL ? 'on' : 'off')) === 'on',
  }
}

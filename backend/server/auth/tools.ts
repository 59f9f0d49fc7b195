import type { Database } from '../database.ts'
import type { Incoming, Outgoing, Resources } from '../exchange.ts'
import { type Occasion, sendLetter } from './letters.ts'
import { issueProof, type Purpose } from './proofs.ts'
import { createQuotas } from './quotas.ts'
import { createAddressFinder } from './return-addresses.ts'
import { createSessions, type Sessions } from './sessions.ts'

export type Body = Record<string, unknown>
export type Handler = (incoming: Incoming, body: Body) => Promise<Outgoing>

export interface Tools {
  database: Database
  sessions: Sessions
  quotas: ReturnType<typeof createQuotas>
  findAddresses: ReturnType<typeof createAddressFinder>
  /** The address that redeems a proof and leads on to the page. */
  makeLink(incoming: Incoming, token: string, purpose: Purpose): Promise<string>
  /** Sends a link that only the holder of the address can bring back. */
  prove(incoming: Incoming, accountId: string, occasion: Occasion, email: string): Promise<void>
  /** Whether an address must be confirmed before its account is let in. */
  confirmsFirst(): boolean
}

export function createTools(resources: Resources): Tools {
  const { database } = resources
  const quotas = createQuotas()
  const findAddresses = createAddressFinder(resources)

  async function makeLink(incoming: Incoming, token: string, purpose: Purpose) {
    const { target, base } = await findAddresses(incoming)
    const link = new URL('/auth/v1/verify', base)
    link.search = String(new URLSearchParams({ token, type: purpose, redirect_to: target }))
    return link.href
  }

  return {
    database,
    quotas,
    sessions: createSessions(resources),
    findAddresses,
    makeLink,
    async prove(incoming, accountId, occasion, email) {
      quotas.spend(
        { [`letters to ${email}`]: 6, [`letters from ${incoming.peer}`]: 300 },
        'over_email_send_rate_limit',
      )
      const token = await issueProof(database.run, accountId, occasion, email)
      await sendLetter(database, occasion, email, await makeLink(incoming, token, occasion))
    },
    // A club without a mail sender would otherwise lock its own players out.
    confirmsFirst: () =>
      (process.env.EMAIL_CONFIRMATION || (process.env.MAIL_WEBHOOK_URL ? 'on' : 'off')) === 'on',
  }
}

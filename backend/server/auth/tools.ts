import type { Database } from '../database.ts'
import type { Incoming, Outgoing, Resources } from '../exchange.ts'
import { sendProof } from './letters.ts'
import { issueProof, type Proof, type Purpose } from './proofs.ts'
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
  makeLink(incoming: Incoming, proof: Proof): Promise<string>
  /** Sends the account something that only the holder of the address or number can bring back. */
  prove(incoming: Incoming, accountId: string, purpose: Purpose, recipient: string): Promise<void>
  /** Whether an address must be confirmed before its account is let in. */
  confirmsFirst(): boolean
}

export function createTools(resources: Resources): Tools {
  const { database } = resources
  const quotas = createQuotas()
  const findAddresses = createAddressFinder(resources)

  async function makeLink(incoming: Incoming, { token, purpose }: Proof) {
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
    async prove(incoming, accountId, purpose, recipient) {
      quotas.spend(
        { [`letters to ${recipient}`]: 6, [`letters from ${incoming.peer}`]: 300 },
        'over_email_send_rate_limit',
      )
      const proof = await issueProof(database.run, accountId, purpose, recipient)
      await sendProof(database, proof, await makeLink(incoming, proof))
    },
    // A club without a mail sender would otherwise lock its own players out.
    confirmsFirst: () =>
      (process.env.EMAIL_CONFIRMATION || (process.env.MAIL_WEBHOOK_URL ? 'on' : 'off')) === 'on',
  }
}

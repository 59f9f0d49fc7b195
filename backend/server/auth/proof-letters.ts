import { setTimeout } from 'node:timers/promises'
import type { Database } from '../database/database.ts'
import type { Incoming } from '../http/exchange.ts'
import type { Account } from './accounts.ts'
import { sendLetter } from './letters.ts'
import { issueProof, type Proven, type Purpose } from './proofs.ts'
import type { Quotas } from './quotas.ts'
import { refusal } from './refusals.ts'
import type { createAddressFinder } from './return-addresses.ts'

/** Longer than it takes to write a letter down; the sender may need more. */
export const WRITING_MS = 250

export interface ProofLetters {
  /** The address that redeems a proof and leads on to the page. */
  makeLink(incoming: Incoming, token: string, purpose: Purpose): Promise<string>
  /** Counts a letter that somebody asks for, whether or not it will be written. */
  count(incoming: Incoming, email: string): void
  /**
   * Sends a link that only the holder of an address can bring back: of `email`, or of the present one that it replaces. Unless
   * he can go on without it, he hears whether the letter was sent.
   */
  prove(
    incoming: Incoming,
    account: Account,
    occasion: Proven,
    email: string,
    goesOn?: boolean,
  ): Promise<void>
  /** Whoever holds somebody's phone can choose another password there. */
  tellOfPassword(incoming: Incoming, account: Account): Promise<void>
}

interface Means {
  database: Database
  quotas: Quotas
  dailyQuotas: Quotas
  findAddresses: ReturnType<typeof createAddressFinder>
}

/** Letters whose links only the holder of an address can open, and how many of them there may be. */
export function createProofLetters({ database, quotas, dailyQuotas, findAddresses }: Means): ProofLetters {
  async function makeLink(incoming: Incoming, token: string, purpose: Purpose) {
    const { target, base } = await findAddresses(incoming, purpose)
    const link = new URL('/auth/v1/verify', base)
    link.search = String(new URLSearchParams({ token, type: purpose, redirect_to: target }))
    return link.href
  }

  /** What a letter counts for in a day: for the address, which may be a stranger's, and for whoever has signed in. */
  const dailyLimits = ({ peer, caller }: Incoming, email: string) => {
    const account = caller.claims.sub
    return {
      [`letters to ${email} from ${peer}`]: 20,
      ...(account ? { [`letters of ${account}`]: 10 } : {}),
    }
  }

  return {
    makeLink,
    count(incoming, email) {
      const here = `letters to ${email} from ${incoming.peer}`
      // Whoever has letters sent to somebody all day leaves him room for his own.
      const limits = {
        [here]: 6,
        [`letters to ${email}`]: quotas.isBegun(here, 2) ? 6 : 12,
      }
      quotas.spend(limits, 'over_email_send_rate_limit')
      dailyQuotas.spend(dailyLimits(incoming, email), 'over_email_send_rate_limit')
    },
    async prove(incoming, account, occasion, email, goesOn = false) {
      const replaces = occasion === 'email_release' || occasion === 'email_change'
      const token = await issueProof(database.run, account.id, occasion, replaces ? email : undefined)
      const link = await makeLink(incoming, token, occasion)
      const recipient = occasion === 'email_release' ? String(account.email) : email
      const letter = { occasion, account, recipient, link, email, insists: goesOn }
      const sending = sendLetter(database, letter).catch((error) => {
        console.error('[Auth] letter not sent:', error)
        dailyQuotas.giveBack(dailyLimits(incoming, email))
        if (!goesOn) throw refusal('email_not_sent')
      })
      await (goesOn ? Promise.race([sending, setTimeout(WRITING_MS)]) : sending)
    },
    async tellOfPassword(incoming, account) {
      const recipient = String(account.email)
      const { target } = await findAddresses(incoming, 'recovery')
      const link = new URL('/auth?way=forgot', target).href
      const letter = { occasion: 'password', account, recipient, link, insists: true } as const
      const sending = sendLetter(database, letter).catch((error) =>
        console.error('[Auth] letter not sent:', error),
      )
      await Promise.race([sending, setTimeout(WRITING_MS)])
    },
  }
}

import { setTimeout } from 'node:timers/promises'
import { sumOfDay, warnOfSum } from '../../functions/shared/quotas.ts'
import type { Database } from '../database/database.ts'
import type { Incoming } from '../http/exchange.ts'
import type { Account } from './accounts.ts'
import { sendLetter } from './letters.ts'
import { issueProof, type Proven } from './proofs.ts'
import type { Quotas } from './quotas.ts'
import { refusal } from './refusals.ts'
import type { createAddressFinder } from './return-addresses.ts'

/** Longer than it takes to write a letter down; the sender may need more. */
export const WRITING_MS = 250

/** Longer than any address of a page here. */
const LONGEST_TARGET = 1000

export interface ProofLetters {
  /** Counts a letter that somebody asks for, whether or not it will be written. */
  count(incoming: Incoming, email: string): void
  /**
   * Counts a letter to an address that nobody has confirmed. False when there were enough of them today. New passwords for such
   * addresses have a sum of their own: otherwise what is left for others would tell who has signed up.
   */
  mayReachStranger(incoming: Incoming, what?: 'letters' | 'letters again'): Promise<boolean>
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
  /** What a letter counts for in a day: for the address, which may be a stranger's, and for whoever has signed in. */
  const dailyLimits = ({ peer, caller }: Incoming, email: string) => {
    const account = caller.claims.sub
    return {
      [`letters to ${email} from ${peer}`]: 20,
      ...(account ? { [`letters of ${account}`]: 10 } : {}),
    }
  }

  return {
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
    async mayReachStranger({ peer }, what = 'letters') {
      const most = sumOfDay('LETTERS_A_DAY')
      const { rows } = await database.run<{ is_left: boolean }>(
        'select app.spend_sum($1, $2, $3) as is_left',
        [what, peer, what === 'letters' ? most : Math.floor(most / 10)],
      )
      const isLeft = rows[0]?.is_left === true
      if (!isLeft) warnOfSum('LETTERS_A_DAY', peer)
      return isLeft
    },
    async prove(incoming, account, occasion, email, goesOn = false) {
      const replaces = occasion === 'email_release' || occasion === 'email_change'
      const { target, base } = await findAddresses(incoming, occasion)
      const plan = { newEmail: replaces ? email : undefined, target: target.slice(0, LONGEST_TARGET) }
      const token = await issueProof(database.run, account.id, occasion, plan)
      const link = `${base}/auth/v1/verify?${new URLSearchParams({ token, type: occasion })}`
      const recipient = occasion === 'email_release' ? String(account.email) : email
      const letter = { occasion, account, recipient, target, link, email, insists: goesOn }
      const sending = sendLetter(database, letter).catch(async (error) => {
        console.error('[Auth] letter not sent:', error)
        dailyQuotas.giveBack(dailyLimits(incoming, email))
        if (occasion === 'signup' || occasion === 'email_change')
          await database.run(`select app.give_back_sum('letters', $1)`, [incoming.peer])
        if (!goesOn) throw refusal('email_not_sent')
      })
      await (goesOn ? Promise.race([sending, setTimeout(WRITING_MS)]) : sending)
    },
    async tellOfPassword(incoming, account) {
      const recipient = String(account.email)
      const { target, base } = await findAddresses(incoming, 'recovery')
      const link = `${base}/auth?way=forgot`
      const letter = { occasion: 'password', account, recipient, target, link, insists: true } as const
      const sending = sendLetter(database, letter).catch((error) =>
        console.error('[Auth] letter not sent:', error),
      )
      await Promise.race([sending, setTimeout(WRITING_MS)])
    },
  }
}

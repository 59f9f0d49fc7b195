import { unwrap } from '../../../src/core/writing/write.ts'
import { type Caller, serviceClient } from './client.ts'

export interface Share {
  most: number
  /**
   * What costs money or fills the disk is counted for the caller's line, too: once so many shares are used there, whoever has
   * used more than a tenth of his own gets no more.
   */
  together?: number
}

type Spender = Pick<Caller, 'accountId'> & Partial<Pick<Caller, 'sender'>>

/** Counts what costs money or disturbs others, once the caller may do it. False when he has had his share of today. */
export async function hasLeft(
  { accountId, sender }: Spender,
  what: string,
  { most, together }: Share,
  amount = 1,
): Promise<boolean> {
  if (!accountId) return true
  return unwrap(
    serviceClient().rpc('spend_today', {
      p_what: what,
      p_whose: accountId,
      p_sender: sender,
      p_most: most,
      p_together: together,
      p_amount: amount,
    }),
  )
}

/** Gives back what never went out, though no more of it than a day has: failures are no way to try without end. */
export async function giveBack(spender: Spender, what: string, share: Share, amount = 1) {
  if (await hasLeft(spender, `unsent ${what}`, share, amount)) await hasLeft(spender, what, share, -amount)
}

/** What strangers can have sent in a day, all together, where the operator hasn't set another sum. */
const SUMS = { LETTERS_A_DAY: 15_000, CODES_A_DAY: 5000 }

export const sumOfDay = (setting: keyof typeof SUMS) => Number(process.env[setting] || SUMS[setting])

const HOUR_MS = 3_600_000
const warnedAt = new Map<string, number>()

/** The operator may allow more, or wonder who writes so much. */
export function warnOfSum(setting: keyof typeof SUMS, line: string) {
  const now = performance.now()
  if (now - (warnedAt.get(setting) ?? Number.NEGATIVE_INFINITY) < HOUR_MS) return
  warnedAt.set(setting, now)
  console.warn(`[Limits] ${setting} is used up, at least for ${line}: only members get theirs until tomorrow`)
}

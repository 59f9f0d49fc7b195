import { unwrap } from '../../../src/core/writing/write.ts'
import { type Caller, serviceClient } from './client.ts'

interface Share {
  most: number
  /** How many such shares all have who call over one line, where that counts. */
  together?: number
}

/** Counts what costs money or disturbs others. False when the account, or its line, has had its share of today. */
export async function hasLeft(
  { accountId, sender }: Pick<Caller, 'accountId'> & Partial<Pick<Caller, 'sender'>>,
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

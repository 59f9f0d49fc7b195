import { type Caller, serviceClient } from './client.ts'

/** Counts what costs money or disturbs others. False when the account has had as much of it today as is allowed. */
export async function hasLeft(
  { accountId }: Caller,
  what: string,
  most: number,
  amount = 1,
): Promise<boolean> {
  if (!accountId) return true
  const { data, error } = await serviceClient().rpc('spend_today', {
    p_what: `${what} of ${accountId}`,
    p_most: most,
    p_amount: amount,
  })
  if (error) throw error
  return data === true
}

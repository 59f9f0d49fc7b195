import { backendClient } from '../backend/backend-client.ts'
import { isOnline } from '../backend/connection.ts'
import { createLogger } from '../logger.ts'
import { keepCopy } from '../reading/kept-copy.ts'
import { isUnreachable, unwrap } from '../writing/write.ts'

const readProfile = (accountId: string) =>
  unwrap(backendClient.rpc('get_user_profile', { user_uuid: accountId }))

export type UserProfile = Awaited<ReturnType<typeof readProfile>>[number]

/** For a start without connection. What the person may do is checked again when it is back. */
export const keptProfile = keepCopy<{ accountId: string; profile: UserProfile | null }>('user_profile', {
  maxAgeMs: 30 * 24 * 3600_000,
  log: createLogger('Auth'),
  title: 'profile',
})

/** Who the account belongs to, and what it may do on the whole platform. */
export async function fetchUserProfile(accountId: string): Promise<UserProfile | null> {
  const kept = keptProfile.read()?.data
  const isKept = kept?.accountId === accountId
  if (isKept && !isOnline()) return kept.profile
  try {
    const [profile = null] = await readProfile(accountId)
    keptProfile.write({ accountId, profile })
    return profile
  } catch (error) {
    if (isKept && isUnreachable(error)) return kept.profile
    throw error
  }
}

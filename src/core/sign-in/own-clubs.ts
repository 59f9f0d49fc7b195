import { backendClient } from '../backend/backend-client.ts'
import { unwrap } from '../writing/write.ts'
import { clubPage } from './after-sign-in.ts'

/** Where a club's owner and a club's member go on, most fitting first. */
export async function findClubScreens(accountId: string) {
  const [owned, joined] = await Promise.all([
    unwrap(backendClient.from('clans').select('id').eq('owner_id', accountId).limit(1)),
    unwrap(
      backendClient
        .from('clan_members')
        .select('clan_id, players!inner()')
        .eq('players.auth_id', accountId)
        // Whoever was only entered by a club has not chosen it.
        .eq('shares_contacts', true)
        .limit(1),
    ),
  ])
  return [owned.length > 0 && '/club-admin', clubPage(owned[0]?.id ?? joined[0]?.clan_id)]
}

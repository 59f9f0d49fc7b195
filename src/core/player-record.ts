import type { User } from '@supabase/supabase-js'
import { backendClient } from './backend-client.ts'
import { createLogger } from './logger.ts'

const log = createLogger('Auth')

/** What everybody may read of a player; contacts are another matter. */
export const PUBLIC_PLAYER_COLUMNS =
  'id, name, avatar_url, elo_rating, games_played, wins, manual_rank, created_at'

/**
 * The player of an account. Either of two columns may name the account, and an administrator's
 * account also owns test players: the oldest row that is none of them is the person's own.
 */
export async function findOwnPlayer(accountId: string) {
  const { data, error } = await backendClient
    .from('players')
    .select(PUBLIC_PLAYER_COLUMNS)
    .or(`user_id.eq.${accountId},auth_id.eq.${accountId}`)
    .is('bot_kind', null)
    .not('name', 'ilike', 'TestBot%')
    .order('created_at')
    .limit(1)
  if (error) throw error
  return data[0] ?? null
}

type Account = Pick<User, 'email' | 'user_metadata'>

/** Who signs in by phone, Telegram or VK has a made-up address, which tells his number there. */
const ownEmail = ({ email }: Account) => (email?.endsWith('.invalid') ? undefined : email)

/** The name an account brings along, for a player record that doesn't exist yet. */
export function accountName(account: Account): string | undefined {
  const { display_name, full_name } = account.user_metadata ?? {}
  return display_name || full_name || ownEmail(account)?.split('@')[0] || undefined
}

/** Creates only after a lookup that succeeded and found nothing, so that one account keeps one player. */
export async function ensurePlayerExists(user: User): Promise<void> {
  try {
    if (await findOwnPlayer(user.id)) return
    const { error } = await backendClient
      .from('players')
      .insert({ name: accountName(user) ?? 'Player', auth_id: user.id, email: ownEmail(user) ?? null })
    // Another tab, or the page that signed the person up, was faster: the player is there.
    if (error && error.code !== '23505') throw error
    log.debug('Created players row after email confirmation')
  } catch (error) {
    log.error('ensurePlayerExists failed:', error)
  }
}

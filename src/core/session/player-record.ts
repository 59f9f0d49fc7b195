import type { User } from '@supabase/auth-js'
import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { ownEmail } from '../made-up-email.ts'
import { Refused, unwrap } from '../writing/write.ts'

const log = createLogger('Auth')

/** What everybody may read of a player; contacts are another matter. */
export const PUBLIC_PLAYER_COLUMNS =
  'id, name, avatar_url, elo_rating, games_played, wins, manual_rank, created_at'

/**
 * The player of an account. Either of two columns may name the account, and an administrator's
 * account also owns test players: the oldest row that is none of them is the person's own.
 */
async function findOwnPlayer(accountId: string) {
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
type AccountProfile = { full_name?: string | null; avatar_url?: string | null }

export const NAMELESS = 'Игрок'

/** The name an account brings along, for a player record that doesn't exist yet. */
export function accountName(account: Account): string | undefined {
  const { display_name, full_name } = account.user_metadata ?? {}
  return display_name || full_name || ownEmail(account.email)?.split('@')[0] || undefined
}

/** The player of an account; one that has none gets the one that a club has entered for it, or a new one. */
export async function findOrCreateOwnPlayer(user: User, profile?: AccountProfile | null) {
  const known = await findOwnPlayer(user.id)
  if (known) return known
  const answer = await unwrap(
    backendClient.rpc('create_player_safe', {
      p_name: profile?.full_name || accountName(user) || NAMELESS,
      p_email: ownEmail(user.email) ?? null,
      p_avatar_url: profile?.avatar_url ?? null,
      p_user_id: user.id,
    }),
  )
  const created = await findOwnPlayer(user.id)
  if (!created) throw new Refused(answer.error ?? 'Профиль игрока не найден')
  return created
}

const CHECKED_ACCOUNT = 'tav-player-of'

/** Gives a new account its player. Tried at each sign-in until it has succeeded once on this device. */
export async function ensurePlayerExists(user: User): Promise<void> {
  if (localStorage.getItem(CHECKED_ACCOUNT) === user.id) return
  try {
    await findOrCreateOwnPlayer(user)
    localStorage.setItem(CHECKED_ACCOUNT, user.id)
  } catch (error) {
    log.error('ensurePlayerExists failed:', error)
  }
}

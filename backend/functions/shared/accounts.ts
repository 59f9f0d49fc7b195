import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient, visitorClient } from './client.ts'
import { hasLeft } from './quotas.ts'

/** Somebody whose identity Telegram, VK or a phone code has shown. */
export interface Person {
  /** The address that is made up from it: who he is, for good, also when the account has one of his own by now. */
  email: string
  name: string
  avatarUrl?: string
  phone?: string
  password?: string
  telegram?: string
  telegramUsername?: string
  /** The club whose own bot vouched for him: then nothing beyond that club is his by this proof. */
  clubId?: string
  /** What his account says about him; values left out keep what it said before. */
  metadata?: Record<string, string | undefined>
}

export const findAccountId = (email: string): Promise<string | null> =>
  unwrap(serviceClient().rpc('find_account', { p_email: email }))

/** An account for which a club's bot had vouched that is no longer the club's. */
const claimLeftAccount = (telegram: string): Promise<string | null> =>
  unwrap(serviceClient().rpc('claim_left_account', { p_telegram: telegram }))

/**
 * New accounts that a club's bot may vouch for in a day: more than a club that moves here. Who has its token can sign for
 * anybody, and found other clubs: once so many have come over one line, each further club gets a tenth.
 */
const NEWCOMERS = { most: 10_000, together: 1 }

/** Why a club's own bot doesn't open the account that began with this address, if there is a reason. */
export async function barClubVisitor(email: string, clubId: string, sender: string) {
  const known = await findAccountId(email)
  if (!known)
    return (await hasLeft({ accountId: clubId, sender }, 'accounts by bot', NEWCOMERS))
      ? undefined
      : 'tooMany'
  const { data, error } = await serviceClient().auth.admin.getUserById(known)
  if (error) throw error
  return data.user.email === email ? undefined : 'ownAddress'
}

/** Signs the person in, with a new account and a player of his own where he has none yet. */
export async function enter(person: Person, origin: string) {
  const { auth } = serviceClient()
  const { email, phone, password, telegram, telegramUsername = null, clubId, metadata } = person
  const details = {
    user_metadata: metadata,
    app_metadata: clubId || !telegram ? {} : { telegram_id: telegram, telegram_username: telegramUsername },
  }
  const known =
    (await findAccountId(email)) ?? (telegram && !clubId ? await claimLeftAccount(telegram) : null)
  const kept = known
    ? await auth.admin.updateUserById(known, details)
    : await auth.admin.createUser({
        ...details,
        email,
        email_confirm: true,
        ...(phone && { phone, phone_confirm: true }),
        password,
      })
  // Two devices that sign in for the first time together make one account.
  if (kept.error && kept.error.code !== 'email_exists') throw kept.error
  const address = kept.data.user?.email ?? email

  const makeLink = async () => {
    const options = { redirectTo: origin }
    const link = await auth.admin.generateLink({ type: 'magiclink', email: address, options })
    if (link.error) throw link.error
    return link.data
  }
  const { properties, user } = await makeLink()
  const opened = await visitorClient().auth.verifyOtp({
    type: 'magiclink',
    token_hash: properties.hashed_token,
    options: { redirectTo: origin },
  })
  if (opened.error || !opened.data.session) throw opened.error ?? new Error('No session was opened')
  const { access_token, refresh_token } = opened.data.session
  return {
    session: { access_token, refresh_token },
    player: await findPlayer(user.id, person),
    /** Signs in by a link, for a browser that can't take the session over. */
    loginUrl: (await makeLink()).properties.action_link,
  }
}

async function findPlayer(accountId: string, person: Person) {
  const { name, avatarUrl, clubId, telegram, telegramUsername } = person
  const service = serviceClient()
  const find = async () => {
    const { player } = await unwrap(
      service.rpc('create_player_safe', { p_name: name, p_avatar_url: avatarUrl, p_user_id: accountId }),
    )
    const {
      id,
      name: playerName,
      avatar_url,
    } = player as Record<'id' | 'name', string> & { avatar_url: string | null }
    return { id, name: playerName, avatar_url }
  }
  const player = await find()
  if (!clubId || !telegram) return player
  await unwrap(
    service.rpc('claim_player', {
      p_user_id: accountId,
      p_clan_id: clubId,
      p_telegram: telegram,
      p_telegram_username: telegramUsername,
    }),
  )
  return find()
}

/** The club that the visitor came from, when there is one by that id. */
export async function findClubContext(clubId: string) {
  if (!clubId) return undefined
  const { data } = await serviceClient()
    .from('clans')
    .select('club_id:id, name')
    .eq('id', clubId)
    .maybeSingle()
  return data ?? undefined
}

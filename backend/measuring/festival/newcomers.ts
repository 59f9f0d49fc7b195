import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { signFields } from '../../functions/shared/telegram/telegram.ts'
import { hashPassword } from '../../server/auth/passwords.ts'
import { PASSWORD } from '../../server/testing-database.ts'
import type { Ask } from '../night/asking.ts'
import type { Hall } from '../night/hall.ts'
import type { Person } from '../night/phone.ts'
import type { Deeds } from './deeds.ts'
import { type Announced, BOT_TOKEN, type Club, tellHead } from './owner.ts'

interface Session {
  access_token: string
  user: { id: string }
}

/** A way in gives a session, or nothing where it was refused. */
type Way = (name: string, nth: number) => Promise<Pick<Session, 'access_token'> | null | undefined>

const PHOTO = new File([readFileSync('public/assets/rooms/brennick-background.jpg')], 'photo.jpg', {
  type: 'image/jpeg',
})

const accountOf = (token: string): string =>
  JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()).sub

export const knownEmail = (nth: number) => `known${nth}@festival.example`

/** People who were here before, and only have to sign in. */
export async function addKnown({ database }: Hall, count: number) {
  await database.run(
    `insert into auth.users (email, encrypted_password, email_confirmed_at)
     select 'known' || nth || '@festival.example', $1, now() from generate_series(0, $2::integer) as nth`,
    [await hashPassword(PASSWORD), count],
  )
}

export const signUpByMail = (ask: Ask, name: string, email: string) =>
  ask<Session>('/auth/v1/signup', {
    email,
    password: PASSWORD,
    data: { display_name: name, full_name: name },
  })

export const signInByMail = (ask: Ask, email: string) =>
  ask<Session>('/auth/v1/token?grant_type=password', { email, password: PASSWORD })

export function openWays({ askAs, database }: Hall, { time }: Deeds, club: Club) {
  const ask = askAs()
  async function readCode(phone: string) {
    const { rows } = await database.run<{ body: string }>(
      `select body from outbox where kind = 'sms' and recipient = $1`,
      [phone],
    )
    return /\d{6}/.exec(rows[0]?.body ?? '')?.[0]
  }

  const byMail: Way = (name, nth) =>
    time('signs up by e-mail', () => signUpByMail(ask, name, `new${nth}@festival.example`))
  const byPassword: Way = (_, nth) => time('signs in', () => signInByMail(ask, knownEmail(nth)))
  const byCode: Way = async (name, nth) => {
    const phone = `+7926${1_000_000 + nth}`
    const sms = { action: 'send_otp', phone }
    if (!(await time('gets a code by SMS', () => ask('/functions/v1/phone-auth', sms)))) return null
    const proof = { action: 'verify_otp', phone, code: await readCode(phone) }
    return time('signs up by the code', async () => {
      await ask('/functions/v1/phone-auth', proof)
      return ask('/functions/v1/phone-auth', { ...proof, password: PASSWORD, name })
    })
  }
  const byBot: Way = async (name, nth) => {
    const fields: [string, string][] = [
      ['auth_date', `${Math.floor(Date.now() / 1000)}`],
      ['user', JSON.stringify({ id: 700_000 + nth, first_name: name })],
    ]
    const hash = signFields(fields, 'launch', BOT_TOKEN)
    const proof = { init_data_raw: `${new URLSearchParams([...fields, ['hash', hash]])}`, club_id: club.id }
    const answer = await time("comes by the club's bot", () =>
      ask<{ session: Session }>('/functions/v1/telegram-auth', proof),
    )
    return answer?.session
  }
  return { byMail, byPassword, byCode, byBot }
}

/** As each page finds out who its visitor is. */
async function findPlayer(ask: Ask, account: string, name: string) {
  const own = `players?select=id&or=(user_id.eq.${account},auth_id.eq.${account})&order=created_at&limit=1`
  const find = async () => (await ask<{ id: string }[]>(own))?.[0]?.id
  const known = await find()
  if (known) return known
  await ask('rpc/create_player_safe', { p_name: name, p_user_id: account })
  return find()
}

/** Somebody gets in, and becomes a member of the club, whose pushes his phone takes from now on. */
export async function arrive(
  { askAs }: Hall,
  club: Club,
  way: Way,
  name: string,
  nth: number,
): Promise<Person | undefined> {
  const token = (await way(name, nth))?.access_token
  if (!token) return
  const account = accountOf(token)
  const ask = askAs(token)
  const player = await findPlayer(ask, account, name)
  if (!player) return
  await ask('rpc/ensure_club_membership', { p_player_id: player, p_clan_id: club.id })
  await ask('rpc/join_club', { p_clan_id: club.id })
  // No device stands behind it, and the server has no keys to send anything with.
  const device = { endpoint: `https://push.invalid/${randomUUID()}`, p256dh: 'none', auth: 'none' }
  await ask('push_subscriptions', { user_id: account, player_id: player, ...device })
  return { account, player, token }
}

export async function enterTournaments(
  { askAs }: Hall,
  { time }: Deeds,
  club: Club,
  { player, token }: Person,
  tournaments: Announced[],
) {
  const ask = askAs(token)
  for (const { id, name } of tournaments) {
    const entry = { p_tournament_id: id, p_player_id: player }
    const entered = await time('enters a tournament', () => ask('rpc/register_tournament_safe', entry))
    const news = { event: 'new_registration', tournamentId: id, tournamentName: name } as const
    if (entered) await tellHead(ask, club, news)
  }
}

export async function sendPicture(ask: Ask, player: string) {
  const form = new FormData()
  form.append('cacheControl', '31536000')
  form.append('', PHOTO)
  const path = `gallery/avatars/${player}-${randomUUID()}.jpg`
  if (!(await ask(`/storage/v1/object/${path}`, form))) return null
  const p_avatar_url = `/storage/v1/object/public/${path}`
  return ask('rpc/update_player_safe', { p_player_id: player, p_avatar_url })
}

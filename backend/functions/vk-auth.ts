/*
 * Turns a code from VK into a session: the code yields a VK user, his number yields a made-up
 * email, and enter uses that email to open the session. The club context is looked up last, once
 * he is in.
 */
import { makeUpEmail } from '../../src/core/made-up-email.ts'
import { enter, findClubContext } from './shared/accounts.ts'
import { postToService } from './shared/outside.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { readCode } from './shared/telegram/stand-in.ts'

interface VkUser {
  id: number
  first_name: string
  last_name: string
  photo_200?: string
}

/** Signs in whom VK names for the code that it gave his browser. */
export default async function vkAuth(request: Request): Promise<Response> {
  const body = await readJson(request)
  const [code, redirectUri] = [text(body.code), text(body.redirect_uri)]
  // The two kinds of nothing differ: null means that the exchange threw, undefined that it ended
  // without a user. Each gets its own message below.
  const user = process.env.VK_APP_SECRET
    ? await exchangeCode(code, redirectUri).catch(() => null)
    : readCode(code, redirectUri, Math.floor(Date.now() / 1000))
  // The code is good for one try: he needs another one.
  if (user === null)
    return reply({ success: false, error: 'VK не отвечает. Попробуйте позже или войдите иначе.' })
  if (!user) return refuse(403, 'VK не подтвердил этот вход. Попробуйте ещё раз.')

  // An empty last name would leave a space at the end.
  const name = `${user.first_name} ${user.last_name}`.trim()
  const avatarUrl = 'photo_200' in user ? user.photo_200 : undefined
  const { session, player } = await enter(
    {
      email: makeUpEmail({ way: 'vk', number: String(user.id) }),
      name,
      avatarUrl,
      metadata: { vk_id: String(user.id), full_name: name, avatar_url: avatarUrl },
    },
    new URL(request.url).origin,
  )
  return reply({ success: true, session, player, club_context: await findClubContext(text(body.club_id)) })
}

/**
 * Takes two steps, code to token and token to user. OAuth wants the same redirect address here as
 * the one the code was issued for.
 */
async function exchangeCode(code: string, redirectUri: string): Promise<VkUser | undefined> {
  const token = await askVk('https://oauth.vk.com/access_token', {
    client_id: process.env.VK_APP_ID ?? '',
    client_secret: process.env.VK_APP_SECRET ?? '',
    redirect_uri: redirectUri,
    code,
  })
  if (!token.access_token) return undefined
  const users = await askVk('https://api.vk.com/method/users.get', {
    access_token: String(token.access_token),
    fields: 'photo_200',
    v: '5.131',
  })
  // A reply without a response field and an empty list both end as undefined, which the caller
  // treats as a refusal.
  return (users.response as VkUser[] | undefined)?.[0]
}

async function askVk(address: string, values: Record<string, string>): Promise<Record<string, unknown>> {
  const answer = await postToService(new URL(address), {
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    body: String(new URLSearchParams(values)),
  })
  // A body that is not JSON throws here, and vkAuth's catch turns that into null.
  return (await answer.json()) as Record<string, unknown>
}

/*
 * Pushes news about a family invitation to the one player concerned. The request only picks the
 * kind and says whom and which family it is about; `get_clan_news`, called as the caller, decides
 * on the recipient and the names shown.
 */
import { callerOf } from './shared/client.ts'
import { once } from './shared/once.ts'
import { pushPeople } from './shared/push-people.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/**
 * The keys are also the kinds that a request may ask for, and each goes out as the push's `event`.
 */
const MESSAGES: Record<string, (sender: string, clan: string) => [title: string, body: string]> = {
  clan_invitation: (sender, clan) => [
    'Приглашение в семью',
    clan ? `${sender} зовёт вас в семью «${clan}»` : 'Посмотрите, кто вас зовёт',
  ],
  invitation_accepted: (sender, clan) => ['Новый член семьи', `${sender} теперь в семье «${clan}»`],
  invitation_declined: (sender, clan) => ['Приглашение отклонено', `${sender} не вступит в семью «${clan}»`],
}

/** Tells a player of his invitation into a family, or its head of the answer. Names come from what is stored. */
async function sendClanNotification(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы отправлять уведомления')
  const body = await readJson(request)
  const kind = text(body.type)
  // Without the own-property check, a kind such as `toString` would find an inherited function.
  const describe = Object.hasOwn(MESSAGES, kind) && MESSAGES[kind]
  if (!describe || !/^[0-9a-f-]{36}$/i.test(text(body.player_id)))
    return refuse(400, 'Неизвестное уведомление')

  const { data, error } = await caller.client.rpc('get_clan_news', {
    p_kind: kind,
    p_player_id: text(body.player_id),
    p_clan_name: text(body.clan_name),
  })
  if (error) throw new Error(error.message)
  // Having nobody to tell is an ordinary answer with `success: false`, not an error.
  if (!data?.recipient) return reply({ success: false })
  const [title, message] = describe(data.sender_name ?? '', data.clan_name ?? '')
  await pushPeople([
    {
      players: [data.recipient],
      message: { title, body: message, data: { event: kind, url: '/profile?tab=clan' } },
    },
  ])
  return reply({ success: true })
}

export default once(sendClanNotification)

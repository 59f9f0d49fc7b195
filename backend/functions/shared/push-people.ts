import { readAllRows } from '../../../src/core/backend/all-rows.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { type Client, serviceClient } from './client.ts'
import { text } from './reply.ts'
import { hasPushKeys, push } from './web-push.ts'

interface PushMessage {
  title: string
  body: string
  /** What the device gets along with the text. A touch opens `url`, which is always on the site itself. */
  data: Record<string, string>
}

export interface Parcel {
  players: string[]
  accounts?: string[]
  /** Set when all players of a club are meant. If the message reaches none of them, `client` notes it in the club's history. */
  club?: { id: string; client: Client }
  message: PushMessage
  /** How long the message is worth reading: a device that is offline longer doesn't get it. Without this, a day. */
  seconds?: number
}

const DAY = 86_400

/** No longer than a push may be. */
export const readWords = (sent: Record<string, unknown>) => ({
  title: text(sent?.title).slice(0, 200),
  body: text(sent?.body).slice(0, 1000),
})

const namesOf = ({ players, accounts = [] }: Parcel) => [...players, ...accounts]

/** So many messages are sent at the same time. */
const AT_ONCE = 20

/** Sends each message to all devices of its people. Devices that are gone are forgotten. */
export async function pushPeople(parcels: Parcel[]) {
  const service = serviceClient()
  const devices = await findDevices(service, parcels)
  const letters = parcels.flatMap((parcel) => {
    const own = namesOf(parcel).flatMap((person) => devices.get(person) ?? [])
    const content = JSON.stringify(parcel.message)
    return [...new Map(own.map((device) => [device.id, { device, content, parcel }])).values()]
  })
  if (!hasPushKeys()) {
    await keep(service, parcels)
    const errors = ['Отправка push не настроена: сообщение сохранено в исходящих']
    return { sent: 0, failed: letters.length, errors }
  }

  const gone = new Set<string>()
  const errors: string[] = []
  const refused = new Set<Parcel>()
  const taken = new Set<Parcel>()
  const waiting = letters.values()
  const sendNext = async () => {
    for (const { device, content, parcel } of waiting)
      try {
        if ((await push(device, content, parcel.seconds ?? DAY)) === 'gone') gone.add(device.id)
        else taken.add(parcel)
      } catch (error) {
        refused.add(parcel)
        errors.push(error instanceof Error ? error.message : String(error))
      }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, sendNext))
  if (errors.length) console.warn(`[Push] ${errors.length} of ${letters.length} not sent:`, errors[0])
  // Their ids travel in the address; what has no room there is found to be gone again the next time.
  if (gone.size)
    await service
      .from('push_subscriptions')
      .delete()
      .in('id', [...gone].slice(0, 500))
  const failed = letters.filter(({ device }) => gone.has(device.id)).length + errors.length
  await Promise.all([...refused].filter((parcel) => !taken.has(parcel)).map(keepMissed))
  return { sent: letters.length - failed, failed, errors }
}

async function keepMissed({ club, players, message: { title, body, data } }: Parcel) {
  if (!club) return
  const event = data.event ?? ''
  const counts = { recipients: players.length, sent: 0, failed: players.length }
  const { error } = await club.client
    .from('notification_log')
    .insert({ clan_id: club.id, event, title, body, ...counts })
  if (error) console.error('[Push] not kept:', error)
}

/** By the player or account that they belong to. */
async function findDevices(service: Client, parcels: Parcel[]) {
  const wanted = {
    p_player_ids: [...new Set(parcels.flatMap(({ players }) => players))],
    p_user_ids: [...new Set(parcels.flatMap(({ accounts = [] }) => accounts))],
  }
  const found = await readAllRows(() => service.rpc('push_devices', wanted).order('id').order('person'))
  const devices = new Map<string, typeof found>()
  for (const device of found) {
    const person = String(device.person)
    devices.set(person, [...(devices.get(person) ?? []), device])
  }
  return devices
}

/** Without a sender, messages stay in the outbox, where an administrator can read them. */
async function keep(service: Client, parcels: Parcel[]) {
  const messages = parcels
    .filter((parcel) => namesOf(parcel).length)
    .map((parcel) => {
      const { title, body, data } = parcel.message
      return { kind: 'push', recipient: namesOf(parcel).join(' '), subject: title, body, data } as const
    })
  const [first] = messages
  if (!first) return
  const recipients = new Set(parcels.flatMap(namesOf)).size
  console.info(`[Outbox] push, recipients: ${recipients}\n${first.subject}`)
  await unwrap(service.from('outbox').insert(messages))
}

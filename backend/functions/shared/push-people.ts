import { setTimeout } from 'node:timers/promises'
import { readAllRows } from '../../../src/core/backend/all-rows.ts'
import { groupBy } from '../../../src/core/group-by.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { type Client, serviceClient } from './client.ts'
import { insist, type Letter, offerAll } from './push-services.ts'
import { text } from './reply.ts'
import { hasPushKeys } from './web-push.ts'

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

/** Longer than the largest field takes, and shorter than a function may. */
const PATIENCE_MS = 45_000

/**
 * Sends each message to all devices of its people. Devices that are gone are forgotten. The result is what is known once every
 * push service has been asked; `waiting` is what one that is disturbed will be offered again, and `ended` what became of it.
 */
export async function pushPeople(parcels: Parcel[]) {
  const service = serviceClient()
  const devices = await findDevices(service, parcels)
  const sentAt = Date.now()
  const letters = parcels.flatMap((parcel) => {
    const own = namesOf(parcel).flatMap((person) => devices.get(person) ?? [])
    const content = JSON.stringify(parcel.message)
    const ends = sentAt + (parcel.seconds ?? DAY) * 1000
    return [...new Map(own.map((device) => [device.id, device])).values()].map(
      (device): PersonalLetter => ({ device, content, ends, parcel }),
    )
  })
  if (!hasPushKeys()) {
    await keep(service, parcels)
    const errors = ['Отправка push не настроена: сообщение сохранено в исходящих']
    const outcome = { sent: 0, failed: letters.length, reached: 0, waiting: 0, unknown: 0, errors }
    return { ...outcome, ended: Promise.resolve(outcome) }
  }

  const offered = offerAll(letters)
  const ended = offered
    .then(insist)
    .then(() => tidyUp(service, letters))
    .then(() => tellOutcome(letters, false))
  // When that fails, the messages have gone out all the same.
  const tidied = ended.catch((error) => console.error('[Push] not tidied up:', error))
  const known = offered.then((left) => (left.length ? undefined : tidied))
  await Promise.race([known, setTimeout(PATIENCE_MS, undefined, { ref: false })])
  return { ...tellOutcome(letters, true), ended }
}

interface PersonalLetter extends Letter {
  device: Letter['device'] & { id: string }
  parcel: Parcel
}

function tellOutcome(letters: Letter[], goesOn: boolean) {
  const count = (wanted: Letter['fate']) => letters.filter(({ fate }) => fate === wanted).length
  const [sent, waiting, unknown] = [count('sent'), goesOn ? count(undefined) : 0, count('unknown')]
  const errors = [
    ...new Set(letters.flatMap(({ fate, reason }) => (reason && fate !== 'sent' ? [reason] : []))),
  ]
  const reached = new Set(letters.flatMap(({ fate, device }) => (fate === 'sent' ? [device.person] : [])))
    .size
  return { sent, failed: letters.length - sent - waiting, reached, waiting, unknown, errors }
}

/** Forgets the devices that are gone, and keeps the messages that have reached nobody. */
async function tidyUp(service: Client, letters: PersonalLetter[]) {
  const { sent, failed, errors } = tellOutcome(letters, false)
  if (errors.length) console.warn(`[Push] ${failed} of ${sent + failed} not sent:`, errors.join('; '))
  const gone = new Set(letters.flatMap(({ fate, device }) => (fate === 'gone' ? [device.id] : [])))
  // Their ids travel in the address; what has no room there is found to be gone again the next time.
  if (gone.size)
    await service
      .from('push_subscriptions')
      .delete()
      .in('id', [...gone].slice(0, 500))
  const missed = [...groupBy(letters, ({ parcel }) => parcel)].filter(
    ([, own]) =>
      own.some(({ fate }) => !fate || fate === 'refused') &&
      !own.some(({ fate }) => fate === 'sent' || fate === 'unknown'),
  )
  await Promise.all(missed.map(([parcel]) => keepMissed(parcel)))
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

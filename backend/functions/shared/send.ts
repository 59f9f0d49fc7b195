import { setTimeout } from 'node:timers/promises'
import { serviceClient } from './client.ts'
import { mayHaveArrived, postToService, RESTS_MS } from './outside.ts'

export interface Message {
  kind: 'mail' | 'sms'
  /** An e-mail address or a phone number. */
  recipient: string
  subject?: string
  body: string
  data?: Record<string, string>
}

interface Road {
  /** Where the sender listens; without one there is no sender. */
  address?: string
  request: Record<string, unknown>
}

/** Pushes and posts go another way: see push-people and club-channel. */
const roads: Record<Message['kind'], (message: Message) => Road> = {
  mail: ({ recipient, subject, body }) => ({
    address: process.env.MAIL_WEBHOOK_URL,
    request: { to: recipient, subject, text: body },
  }),
  sms: ({ recipient, body }) => ({
    address: process.env.SMS_WEBHOOK_URL,
    request: { to: recipient, text: body },
  }),
}

/** The sender has surely not taken it. `passes` tells that he may do so later. */
export class Unsent extends Error {
  constructor(
    message: string,
    readonly passes: boolean,
    cause?: unknown,
  ) {
    super(message, { cause })
  }
}

/**
 * Hands a message to its sender. False when he hasn't answered: it may arrive all the same. Where none is configured it stays
 * in the outbox and in the log, so that a laptop or a hall without internet still gets its codes and links.
 */
export async function send(
  message: Message,
  keep: (message: Message) => Promise<void> = keepInOutbox,
): Promise<boolean> {
  const { address, request } = roads[message.kind](message)
  if (!address) {
    const { kind, recipient, subject, body } = message
    console.info([`[Outbox] ${kind} to ${recipient}`, subject, body].filter(Boolean).join('\n'))
    await keep(message)
    return true
  }
  // The rest of the address may hold a secret.
  const { host } = new URL(address)
  const parcel = { headers: { 'content-type': 'application/json' }, body: JSON.stringify(request) }
  const answer = await postToService(new URL(address), parcel).catch((error) => {
    if (!mayHaveArrived(error)) throw new Unsent(`${host} can't be reached`, true, error)
  })
  if (!answer) console.warn(`[Outbox] ${host} has not answered: a message may not have been sent`)
  else if (!answer.ok)
    throw new Unsent(
      `${host} refused a message: ${answer.status}`,
      answer.status === 429 || answer.status >= 500,
    )
  return Boolean(answer)
}

/** For what nobody waits for: a sender who is away or busy gets it later, as long as it is wanted. */
export async function insistOn(message: Message, keep = keepInOutbox, isWanted = () => true) {
  for (const rest of RESTS_MS)
    try {
      return await send(message, keep)
    } catch (error) {
      if (!(error instanceof Unsent && error.passes)) throw error
      await setTimeout(rest, undefined, { ref: false })
      if (!isWanted()) return false
    }
  return send(message, keep)
}

async function keepInOutbox(message: Message): Promise<void> {
  const { error } = await serviceClient().from('outbox').insert(message)
  if (error) throw new Error(`The outbox refused a message: ${error.message}`)
}

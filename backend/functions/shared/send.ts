import { serviceClient } from './client.ts'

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

const LONGEST_ANSWER_MS = 15_000

/**
 * Hands a message to its sender. Where none is configured it stays in the outbox and in the log,
 * so that a laptop or a hall without internet still gets its codes and links.
 */
export async function send(
  message: Message,
  keep: (message: Message) => Promise<void> = keepInOutbox,
): Promise<void> {
  const { address, request } = roads[message.kind](message)
  if (!address) {
    const { kind, recipient, subject, body } = message
    console.info([`[Outbox] ${kind} to ${recipient}`, subject, body].filter(Boolean).join('\n'))
    return keep(message)
  }
  const answer = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(request),
    signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
  })
  // The rest of the address may hold a secret.
  if (!answer.ok) throw new Error(`${new URL(address).host} refused a message: ${answer.status}`)
}

async function keepInOutbox(message: Message): Promise<void> {
  const { error } = await serviceClient().from('outbox').insert(message)
  if (error) throw new Error(`The outbox refused a message: ${error.message}`)
}

import { setTimeout } from 'node:timers/promises'
import { groupBy } from '../../../src/core/group-by.ts'
import { NoAnswer, RESTS_MS } from './outside.ts'
import { type Device, push } from './web-push.ts'

export interface Letter {
  device: Device & { person: string | null }
  content: string
  /** When it is no longer worth reading. */
  ends: number
  /** What became of it; nothing while it waits to be offered again. */
  fate?: 'sent' | 'gone' | 'refused' | 'unknown'
  reason?: string
  /** How often it has been offered. */
  tries?: number
}

/** So many messages are on their way to one push service at the same time. */
const AT_ONCE = 20
/** So many services are asked at the same time. There are few, but anybody can name hosts without end. */
const SERVICES_AT_ONCE = 50
/** A service that has failed so often in a row is taken to be away. */
const MOST_FAULTS = 2
const AWAY = 'Служба уведомлений недоступна'

/** Whether the service itself is at fault, and others will fare no better there. */
async function offer(letter: Letter): Promise<boolean> {
  const { device, content, ends } = letter
  letter.reason = undefined
  letter.tries = (letter.tries ?? 0) + 1
  try {
    const answer = await push(device, content, Math.ceil((ends - Date.now()) / 1000))
    if (answer === 'busy' || answer === 'broken') letter.reason = 'Служба уведомлений перегружена'
    else letter.fate = answer
    return answer === 'broken'
  } catch (error) {
    if (!(error instanceof NoAnswer)) {
      letter.fate = 'refused'
      letter.reason = (error as Error).message
      return false
    }
    // Whoever got it is not to get it twice.
    if (error.wasSent) letter.fate = 'unknown'
    letter.reason = error.wasSent ? 'Служба уведомлений не ответила: сообщение могло дойти' : AWAY
    return true
  }
}

interface Disturbance {
  /** In a row, whoever it was that sent something. */
  faults: number
  trial?: Promise<boolean>
}

/**
 * The services that have failed lately. From then on each is tried with one message at a time, and others wait for what becomes of
 * it: so no outage costs many messages, and nobody can keep a service that is well from others.
 */
const disturbed = new Map<string, Disturbance>()
const MOST_REMEMBERED = 1000

function noteFault(service: string): number {
  const faults = (disturbed.get(service)?.faults ?? 0) + 1
  if (disturbed.size >= MOST_REMEMBERED) disturbed.clear()
  disturbed.set(service, { faults })
  return faults
}

/** Offers letters to the one service that they are for. It gets more at a time as long as it answers, and no more once it fails. */
async function offerTo(service: string, letters: Letter[]) {
  const waiting = letters.values()
  let isAway = false
  const sendNext = async () => {
    for (const letter of waiting) {
      const disturbance = disturbed.get(service)
      if (isAway || (await disturbance?.trial)) {
        letter.reason = AWAY
        continue
      }
      const offering = offer(letter)
      if (disturbance && disturbance.faults >= MOST_FAULTS) disturbance.trial = offering
      const isFault = await offering
      isAway = isFault && noteFault(service) >= MOST_FAULTS
      if (isFault) continue
      disturbed.delete(service)
      if (senders.length < AT_ONCE) senders.push(sendNext())
    }
  }
  const senders = [sendNext()]
  for (const sender of senders) await sender
}

/** By its whole address: under a name of one's own, nobody speaks for a service that others use. */
const serviceOf = ({ device: { endpoint } }: Letter) => (URL.canParse(endpoint) ? new URL(endpoint).host : '')

/** Offers each letter to its service. The result is what they surely haven't taken, in the order in which to offer it again. */
export async function offerAll(letters: Letter[]): Promise<Letter[]> {
  const services = [...groupBy(letters, serviceOf)].sort(([, one], [, other]) => other.length - one.length)
  const next = services.values()
  const ask = async () => {
    for (const [service, own] of next) await offerTo(service, own)
  }
  await Promise.all(Array.from({ length: SERVICES_AT_ONCE }, ask))
  // What a service has failed at isn't the first thing that it gets when it is back.
  return letters.filter(({ fate }) => !fate).sort((one, other) => (one.tries ?? 0) - (other.tries ?? 0))
}

/** So much is kept for one person's devices at a time. More of it nobody would read. */
const MOST_KEPT = 100
const kept = new Map<string, number>()

function countKept({ device: { person } }: Letter, change: 1 | -1): number {
  const count = (kept.get(person ?? '') ?? 0) + change
  if (count) kept.set(person ?? '', count)
  else kept.delete(person ?? '')
  return count
}

function keep(letter: Letter): boolean {
  if (countKept(letter, 1) <= MOST_KEPT) return true
  countKept(letter, -1)
  letter.fate = 'refused'
  return false
}

/** Offers again, after longer and longer rests, what hasn't been taken. */
export async function insist(letters: Letter[]) {
  const own = letters.filter(keep)
  let left = own
  for (const rest of RESTS_MS) {
    if (!left.length) break
    await setTimeout(rest, undefined, { ref: false })
    left = await offerAll(left.filter(({ ends }) => ends > Date.now()))
  }
  for (const letter of own) countKept(letter, -1)
}

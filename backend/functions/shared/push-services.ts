import { setTimeout } from 'node:timers/promises'
import { NoAnswer, RESTS_MS } from './outside.ts'
import { type Device, push } from './web-push.ts'

export interface Letter {
  device: Device
  content: string
  /** When it is no longer worth reading. */
  ends: number
  /** What became of it; nothing while it waits to be offered again. */
  fate?: 'sent' | 'gone' | 'refused' | 'unknown'
  reason?: string
}

/** So many messages are on their way to one push service at the same time. */
const AT_ONCE = 20
/** A service that has failed so often in a row gets a rest. */
const MOST_FAULTS = 2
const AWAY = 'Служба уведомлений недоступна'

async function offer(letter: Letter) {
  const { device, content, ends } = letter
  try {
    const answer = await push(device, content, Math.ceil((ends - Date.now()) / 1000))
    letter.fate = answer === 'busy' ? undefined : answer
    letter.reason = answer === 'busy' ? 'Служба уведомлений перегружена' : undefined
  } catch (error) {
    if (!(error instanceof NoAnswer)) {
      letter.fate = 'refused'
      letter.reason = (error as Error).message
    } else if (error.wasSent) {
      // Whoever got it is not to get it twice.
      letter.fate = 'unknown'
      letter.reason = 'Служба уведомлений не ответила: сообщение могло дойти'
    } else letter.reason = AWAY
  }
}

/** Until when nobody asks the services that have just failed: whoever sends something hears so at once. */
const restingUntil = new Map<string, number>()
const restOf = (service: string) => (restingUntil.get(service) ?? 0) - Date.now()

/**
 * Offers letters to the one service that they are for. It gets more at a time as long as it answers, and nothing more once it
 * fails: the result is what it surely hasn't taken.
 */
export async function offerAll(service: string, letters: Letter[]): Promise<Letter[]> {
  const waiting = letters.values()
  let faults = 0
  const sendNext = async () => {
    for (const letter of waiting) {
      if (restOf(service) > 0) letter.reason = AWAY
      else {
        await offer(letter)
        const hasFailed = !letter.fate || letter.fate === 'unknown'
        faults = hasFailed ? faults + 1 : 0
        if (faults >= MOST_FAULTS) restingUntil.set(service, Date.now() + (RESTS_MS[0] ?? 0))
        if (!hasFailed && senders.length < AT_ONCE) senders.push(sendNext())
      }
    }
  }
  const senders = [sendNext()]
  for (const sender of senders) await sender
  return letters.filter(({ fate }) => !fate)
}

/** Offers again, after longer and longer rests, what a service hasn't taken. */
export async function insist(service: string, letters: Letter[]) {
  let left = letters
  for (const rest of RESTS_MS) {
    if (!left.length) return
    await setTimeout(Math.max(rest, restOf(service)), undefined, { ref: false })
    left = await offerAll(
      service,
      left.filter(({ ends }) => ends > Date.now()),
    )
  }
}

import { backendClient } from '../backend/backend-client.ts'
import { callFunction } from '../backend/call-function.ts'
import type { createLogger } from '../logger.ts'
import { Refused } from '../writing/write.ts'

export interface Push {
  title: string
  body: string
  playerIds?: string[]
  /** One's own account, to try it out. */
  userIds?: string[]
  /** What the device gets along with the text; a touch opens `url`. */
  data: { event: string; tournamentId?: string; url: string }
}

/** With `clubId`, that club's switches decide whether it goes out. */
type Sent = Push & { clubId?: string }

export interface PushOutcome {
  /** Devices, of which a person may have several. */
  sent: number
  failed: number
  /** People who have it on one of their devices at least. */
  reached?: number
  /** What a disturbed push service will be offered again. */
  waiting?: number
  /** Of those that failed, what may have arrived all the same. */
  unknown?: number
  /** Why some didn't arrive. */
  errors?: string[]
}

/** For everybody in a large club. */
const LONGEST_SENDING_MS = 65_000

/**
 * Sends a push to the devices of players and forgets the devices that are gone. Only an answer that says how many arrived is a
 * success.
 */
export async function deliverPush(push: Sent): Promise<PushOutcome> {
  const answer = await callFunction<Partial<PushOutcome> & { staleEndpoints?: string[] }>(
    'send-push-notification',
    push,
    { limitMs: LONGEST_SENDING_MS },
  )
  const { sent, failed, staleEndpoints = [], ...more } = answer ?? {}
  if (typeof sent !== 'number' || typeof failed !== 'number')
    throw new Refused('Сервер не сообщил, что отправлено')
  for (const endpoint of staleEndpoints)
    await backendClient.from('push_subscriptions').delete().eq('endpoint', endpoint)
  return { sent, failed, ...more }
}

/** The same for what nobody waits for. Never throws. */
export async function sendPush(push: Sent, log: ReturnType<typeof createLogger>): Promise<PushOutcome> {
  try {
    const outcome = await deliverPush(push)
    log.debug('answer:', outcome)
    return outcome
  } catch (error) {
    log.error('Failed:', error)
    return { sent: 0, failed: 0 }
  }
}

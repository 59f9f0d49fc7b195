import { callFunction } from '../backend/call-function.ts'
import { restDelete } from '../backend/rest.ts'
import type { createLogger } from '../logger.ts'

export interface Push {
  title: string
  body: string
  playerIds: string[]
  /** What the device gets along with the text; a touch opens `url`. */
  data: { event: string; tournamentId?: string; url: string }
}

export interface PushOutcome {
  sent: number
  failed: number
}

/** Sends one push or several to the devices of players and forgets the devices that are gone. Never throws. */
export async function sendPush(
  push: Push | { messages: Push[] },
  log: ReturnType<typeof createLogger>,
): Promise<PushOutcome> {
  try {
    const answer = await callFunction<PushOutcome & { staleEndpoints?: string[] }>(
      'send-push-notification',
      push,
    )
    log.debug('answer:', answer)
    const { sent, failed, staleEndpoints = [] } = answer
    for (const endpoint of staleEndpoints)
      await restDelete(`push_subscriptions?endpoint=eq.${encodeURIComponent(endpoint)}`).catch(() => {})
    return { sent, failed }
  } catch (error) {
    log.error('Failed:', error)
    return { sent: 0, failed: 0 }
  }
}

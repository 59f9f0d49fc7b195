import { invokeEdgeFunctionWithRetry } from '../backend/functions.ts'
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
  const { data, error } = await invokeEdgeFunctionWithRetry<
    Partial<PushOutcome> & { staleEndpoints?: string[] }
  >('send-push-notification', push, 0)
  if (error) log.error('Failed:', error)
  log.debug('answer:', data)
  const stale = data?.staleEndpoints ?? []
  if (stale.length) log.debug(`Cleaning ${stale.length} stale subscriptions`)
  for (const endpoint of stale) {
    await restDelete(`push_subscriptions?endpoint=eq.${encodeURIComponent(endpoint)}`).catch(() => {})
  }
  return { sent: data?.sent ?? 0, failed: data?.failed ?? 0 }
}

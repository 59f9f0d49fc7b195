import { backendClient } from '@/core/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { timeoutSignal } from '@/core/rest.ts'
import { failureText, isUnreachable } from '@/core/write.ts'
import type { OfflineAction, OfflineStore } from './store.ts'

const log = createLogger('OfflineSync')

/** A backend that fails so often at a change will not do it another time either. */
export const MAX_SYNC_RETRIES = 3

const TIME_LIMIT_MS = 10_000

/** Without a session, or while the backend starts or is overrun, every change is turned away. */
const SAYS_NOTHING = new Set([0, 401, 408, 429, 502, 503, 504])

/** `arrived` also when the backend had it already and only the answer was lost. */
export type Outcome = { is: 'arrived' } | { is: 'refused'; reason: string } | { is: 'failed' | 'unreachable' }

export interface SyncProgress {
  current: number
  total: number
  /** Refused so far. */
  failed: number
}

/** Sends one change: the same procedure as with a connection, under the key of the first try. */
export async function replayOfflineAction({ id, action, payload }: OfflineAction): Promise<Outcome> {
  try {
    const { error, status } = await backendClient
      .rpc(action as never, { ...payload, p_key: id } as never)
      .abortSignal(timeoutSignal(TIME_LIMIT_MS))
    if (!error) return { is: 'arrived' }
    log.error(`Action ${action} replay failed:`, error)
    if (status === 500) return { is: 'failed' }
    if (SAYS_NOTHING.has(status) || isUnreachable(error)) return { is: 'unreachable' }
    return { is: 'refused', reason: failureText(error) }
  } catch (error) {
    log.warn(`Action ${action} was not sent:`, error)
    return { is: 'unreachable' }
  }
}

type Store = Pick<typeof OfflineStore, 'getActions' | 'removeAction' | 'refuseAction' | 'incrementRetry'>

/** Changes that may no longer fit when they arrive late. */
export interface LateChanges {
  has(action: OfflineAction): boolean
  /** Whether they are still to be made; undefined when that can't be found out now. */
  ask(actions: OfflineAction[]): Promise<boolean | undefined>
}

interface Run {
  accountId: string
  late: LateChanges
  store: Store
  replay: (action: OfflineAction) => Promise<Outcome>
  onProgress: (progress: SyncProgress) => void
}

/**
 * Sends what waits, one after another in the order in which it was done, also what comes in meanwhile. It stops
 * where the backend can't be reached, since later changes build on earlier ones. What may no longer fit comes last
 * and is asked about. Gives how many have arrived and how many were refused.
 */
export async function syncPendingActions({ accountId, late, store, replay, onProgress }: Run) {
  let current = 0
  let failed = 0
  const confirmed = new Set<string>()
  const result = () => ({ synced: current - failed, failed })
  for (;;) {
    const pending = (await store.getActions(accountId)).filter(({ refusal }) => !refusal)
    if (!pending.length) return result()
    const total = current + pending.length
    // What was done to the same thing afterwards builds on it.
    const held = new Set<string>()
    const ready = pending.filter((action) => {
      const thing = `${action.tournament_id} ${action.action}`
      if (late.has(action) && !confirmed.has(action.id)) held.add(thing)
      return !held.has(thing)
    })
    if (!ready.length) {
      const asked = pending.filter((action) => action.tournament_id === pending[0]?.tournament_id)
      const isWanted = await late.ask(asked)
      if (isWanted === undefined) return result()
      for (const { id } of asked) {
        if (isWanted) confirmed.add(id)
        else await store.removeAction(id)
      }
      continue
    }
    for (const action of ready) {
      const outcome = await replay(action)
      if (outcome.is === 'unreachable') return result()
      if (outcome.is === 'failed' && action.retry_count + 1 < MAX_SYNC_RETRIES) {
        await store.incrementRetry(action.id)
        return result()
      }
      if (outcome.is === 'arrived') await store.removeAction(action.id)
      else {
        failed++
        const reason = outcome.is === 'refused' ? outcome.reason : 'Сервер не смог его выполнить'
        await store.refuseAction(action.id, reason)
      }
      current++
      onProgress({ current, total, failed })
    }
  }
}

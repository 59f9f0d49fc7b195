import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { createLogger } from '@/core/logger.ts'
import { failureText, isDoneAlready } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import type { OfflineAction } from './action.ts'
import type { OfflineStore } from './store.ts'

const log = createLogger('OfflineSync')

const SENT_AT_ONCE = 25
const TIME_LIMIT_MS = 15_000
const UNTIL_READ = { label: 'Понятно', accept() {}, openMs: 300_000 }

/** What became of a change. One that the backend had already has arrived, too. */
export interface Outcome {
  refusal?: string
}

export interface SyncProgress {
  current: number
  total: number
  /** Refused so far. */
  failed: number
}

/**
 * Sends changes by the procedures that make them with a connection, under the keys of their first tries. Gives an
 * outcome for each, as far as they were done; none without an answer.
 */
export async function replayOfflineActions(
  actions: readonly OfflineAction[],
  takenBack: ReadonlySet<string>,
): Promise<Outcome[]> {
  const p_changes = actions.map(({ id, action, payload, undoes }) => {
    return { id, action, payload, undoes, is_taken_back: takenBack.has(id) }
  }) as Json
  const { data, error } = await backendClient
    .rpc('send_waiting_changes', { p_changes })
    .abortSignal(AbortSignal.timeout(TIME_LIMIT_MS))
  if (error) log.warn('not sent:', error)
  return (data ?? []).map(({ code, message }, index) => {
    if (isDoneAlready({ code })) return {}
    if (code) log.warn('refused:', code, message)
    else if (message) toast.error('Проверьте, кто в игре', message, UNTIL_READ)
    return code && !actions[index]?.isAutomatic ? { refusal: failureText({ code, message }) } : {}
  })
}

/** What was taken back while it waited has not happened, unless that was taken back as well. */
function findTakenBack(pending: readonly OfflineAction[]): ReadonlySet<string> {
  const takenBack = new Set<string>()
  for (const { id, undoes } of pending.toReversed())
    if (undoes && !takenBack.has(id)) takenBack.add(undoes.id)
  return takenBack
}

/** Changes that may no longer fit when they arrive late. */
export interface LateChanges {
  has(action: OfflineAction): boolean
  /** Whether they are still to be made; undefined when that can't be found out now. */
  ask(actions: OfflineAction[]): Promise<boolean | undefined>
}

/** Without the late ones, and without what was done to the same thing after them: it builds on them. */
function leaveOutLate(pending: OfflineAction[], isLate: LateChanges['has']) {
  const held = new Set<string>()
  return pending.filter((action) => {
    const thing = `${action.tournament_id} ${action.action}`
    if (isLate(action)) held.add(thing)
    return !held.has(thing)
  })
}

interface Run {
  accountId: string
  late: LateChanges
  store: Pick<typeof OfflineStore, 'getActions' | 'settleActions'>
  replay: typeof replayOfflineActions
  onProgress: (progress: SyncProgress) => void
}

/**
 * Sends what waits in the order in which it was done, also what comes in meanwhile, until nothing is left or the
 * backend can't be reached. What may no longer fit comes last and is asked about. Gives how many have arrived and
 * how many were refused.
 */
export async function syncPendingActions({ accountId, late, store, replay, onProgress }: Run) {
  let [current, failed] = [0, 0]
  const confirmed = new Set<string>()
  for (;;) {
    const waiting = (await store.getActions()) ?? []
    const pending = waiting.filter(({ account_id, refusal }) => account_id === accountId && !refusal)
    const ready = leaveOutLate(pending, (action) => late.has(action) && !confirmed.has(action.id))
    if (pending.length && !ready.length) {
      const asked = pending.filter((action) => action.tournament_id === pending[0]?.tournament_id)
      const isWanted = await late.ask(asked)
      if (isWanted) for (const { id } of asked) confirmed.add(id)
      else if (isWanted === false) await store.settleActions(new Map(asked.map(({ id }) => [id, {}])))
      if (isWanted !== undefined) continue
    }
    const outcomes = ready.length ? await replay(ready.slice(0, SENT_AT_ONCE), findTakenBack(pending)) : []
    if (!outcomes.length) return { synced: current - failed, failed }
    await store.settleActions(new Map(outcomes.map((outcome, index) => [ready[index]?.id ?? '', outcome])))
    const total = current + pending.length
    current += outcomes.length
    failed += outcomes.filter(({ refusal }) => refusal).length
    onProgress({ current, total, failed })
  }
}

import type { QueryClient } from '@tanstack/react-query'
import { useSyncExternalStore } from 'react'
import { renewSession } from '@/core/backend/account.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { isOnline, onConnection } from '@/core/backend/connection.ts'
import { knownTime } from '@/core/backend/known-time.ts'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { createLogger } from '@/core/logger.ts'
import { connectDeviceQueue, tellQueueSent, type WaitingChange } from '@/core/writing/device-queue.ts'
import { type ExpectedChange, showExpected } from '@/core/writing/expected-changes.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { counted } from '@/ui/text/format.ts'
import type { OfflineAction } from './action.ts'
import { leavePressed, takeUpPressed } from './pressed.ts'
import { OfflineStore } from './store.ts'
import { type LateChanges, replayOfflineActions, type SyncProgress, syncPendingActions } from './sync.ts'
import { tellRefused } from './tell-refused.tsx'
import { copyWaiting, forgetWaitingCopy } from './waiting-copy.ts'
import { ACTIONS } from './words.ts'

const log = createLogger('OfflineActions')

/** The connection is often gone again right after it came back. */
const SYNC_DELAY_MS = 2000
const RETRY_MS = 5000

interface OfflineState {
  pendingActionsCount: number
  isSyncing: boolean
  syncProgress: SyncProgress | null
}

const NOTHING: OfflineState = { pendingActionsCount: 0, isSyncing: false, syncProgress: null }

let state = NOTHING
const listeners = new Set<() => void>()

function change(next: Partial<OfflineState>) {
  state = { ...state, ...next }
  for (const listener of listeners) listener()
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** What waits on this device, and how far it has been sent. */
export const useOfflineActions = () => useSyncExternalStore(subscribe, () => state)

/** One window sends at a time. On plain http there are no locks; there the keys alone keep a change single. */
const withLock = (work: () => Promise<void>) =>
  navigator.locks ? navigator.locks.request('offline_actions', work) : work()

/** A browser that lets no site keep anything connects its windows neither, and nothing waits there. */
function connectWindows() {
  try {
    return new BroadcastChannel('offline_actions')
  } catch {
    return undefined
  }
}

interface OfflineWork {
  queries: QueryClient
  accountId: string
  /** What a change will make of the data on screen. */
  expect: (change: WaitingChange) => ExpectedChange[]
  late: LateChanges
  /** The changes as they would be if the device had known that it was so many milliseconds later. */
  correctTimes: (changes: OfflineAction[], by: number) => OfflineAction[]
}

/** Keeps one person's changes while the backend can't be reached, and sends them afterwards. Call the result to stop. */
export function startOfflineActions(work: OfflineWork): () => void {
  const { queries, accountId, expect, late, correctTimes } = work
  /** Takes what is expected off the screens, by the change's id. */
  const shown = new Map<string, (() => void)[]>()
  const windows = connectWindows()
  const tellOthers = () => windows?.postMessage('changed')
  let running: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const show = (action: OfflineAction) => {
    if (!shown.has(action.id)) shown.set(action.id, expect(action).map(showExpected))
  }

  /** Compares with the store, which other windows of this device change as well. */
  async function recount() {
    const waiting = await OfflineStore.getActions()
    if (!waiting) return
    copyWaiting(waiting)
    const actions = waiting.filter(({ account_id }) => account_id === accountId)
    const pending = actions.filter(({ refusal }) => !refusal)
    change({ pendingActionsCount: pending.length })
    tellRefused(
      actions.filter(({ refusal }) => refusal),
      forgetRefused,
    )
    pending.forEach(show)
    const ids = new Set(pending.map(({ id }) => id))
    const gone = [...shown].filter(([id]) => !ids.has(id))
    if (!gone.length) return
    for (const [id] of gone) shown.delete(id)
    // Until they have been read anew the screens show older data than what has arrived.
    await queries.invalidateQueries()
    for (const [, hides] of gone) for (const hide of hides) hide()
    if (!pending.length) tellQueueSent()
  }

  async function forgetRefused(refused: OfflineAction[]) {
    await OfflineStore.settleActions(new Map(refused.map(({ id }) => [id, {}])))
    tellOthers()
    await recount()
  }

  async function sync() {
    const session = await renewSession()
    if (!session && !getStoredSession())
      toast.warning('Войдите снова', 'Браузер забыл, кто вы. Сделанное без связи отправится после входа')
    if (session?.user.id !== accountId) return
    change({ isSyncing: true })
    const by = knownTime.guessWasWrongBy()
    await OfflineStore.settleGuessed((guessed) =>
      correctTimes(guessed, by).map((action) => ({ ...action, timestamp: action.timestamp + by })),
    )
    const { synced } = await syncPendingActions({
      accountId,
      late,
      store: OfflineStore,
      replay: replayOfflineActions,
      onProgress: (syncProgress) => change({ syncProgress }),
    })
    if (synced) toast.success(`Синхронизировано ${counted(synced, ACTIONS)}`)
  }

  async function triggerSync() {
    clearTimeout(timer)
    if (!isOnline() || !state.pendingActionsCount) return
    running ??= withLock(sync)
      .catch((error) => log.warn('not sent:', error))
      .finally(() => {
        running = undefined
        change({ isSyncing: false, syncProgress: null })
      })
    await running
    tellOthers()
    await recount()
    if (state.pendingActionsCount) timer = setTimeout(triggerSync, RETRY_MS)
  }

  const toAction = (waiting: WaitingChange): OfflineAction => ({
    ...waiting,
    account_id: accountId,
    timestamp: backendNow(),
    isTimeGuessed: !knownTime.isKnown(),
  })
  connectDeviceQueue({
    async keep(waiting) {
      await OfflineStore.queueAction(toAction(waiting))
      // From now on the device holds something that is nowhere else.
      if (!state.pendingActionsCount) navigator.storage?.persist?.()
      await recount()
      tellOthers()
      triggerSync()
    },
    count: () => state.pendingActionsCount,
    send: triggerSync,
  })
  const stopListening = onConnection(() => {
    clearTimeout(timer)
    timer = setTimeout(triggerSync, SYNC_DELAY_MS)
  })
  windows?.addEventListener('message', recount)
  const stopLeaving = leavePressed(toAction)
  takeUpPressed(accountId)
    .catch((error) => log.warn('not taken up:', error))
    .then(recount)
    .then(triggerSync)

  return () => {
    connectDeviceQueue(undefined)
    forgetWaitingCopy()
    stopListening()
    stopLeaving()
    windows?.close()
    clearTimeout(timer)
    for (const hide of [...shown.values()].flat()) hide()
    tellRefused([], forgetRefused)
    change(NOTHING)
  }
}

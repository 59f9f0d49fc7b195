import type { Json } from '../backend/database.types.ts'

/** A change that can wait on the device until the backend is reached again: its kind and all that it needs. */
export interface WaitingChange {
  /** The same for each try, so that the backend does it once. */
  id: string
  tournament_id: string
  /** The procedure that does it. It takes the fields of `payload`, and the id as `p_key`. */
  action: string
  payload: { [field: string]: Json | undefined }
  /** What a person calls it: read when it is refused, perhaps an hour later. */
  title: string
  /** The change that it takes back. */
  undoes?: Pick<WaitingChange, 'id' | 'action'>
  /** Nobody has asked for it, so nobody is told when it is refused. */
  isAutomatic?: boolean
}

/** Changes that wait on the device, in the order in which they were made. */
interface DeviceQueue {
  /**
   * Stores a change, and fails when there is no room. Screens show what is expected of it until it has been sent
   * and they have read what became of it.
   */
  keep(change: WaitingChange): Promise<void>
  /** How many wait. Later changes build on them, so they go first. */
  count(): number
  /** Tries to send them now. */
  send(): Promise<void>
}

let queue: DeviceQueue | undefined

/** The offline room plugs in here; without it a change without connection fails like any other. */
export const connectDeviceQueue = (next: DeviceQueue | undefined) => {
  queue = next
}

export const getDeviceQueue = () => queue

/** Such changes that were pressed and have no answer yet, in their order. */
export const onItsWay = new Map<string, WaitingChange>()

const sentListeners = new Set<() => void>()

/** Tells that nothing waits any more. Call the result to stop. */
export function onQueueSent(listener: () => void) {
  sentListeners.add(listener)
  return () => {
    sentListeners.delete(listener)
  }
}

export const tellQueueSent = () => {
  for (const listener of sentListeners) listener()
}

/** What is kept on the device, and a copy of what waits there, from which a new database begins. */
export const OFFLINE_DB_NAME = 'tavrello_offline'
export const WAITING_COPY = 'tavrello_waiting'

/** Whoever signs out wants nothing sent in his name. What others have left here waits for them. */
export function forgetWaiting(accountId: string) {
  connectDeviceQueue(undefined)
  const waiting: { account_id: string }[] = JSON.parse(localStorage.getItem(WAITING_COPY) ?? '[]')
  const others = waiting.filter(({ account_id }) => account_id !== accountId)
  localStorage.setItem(WAITING_COPY, JSON.stringify(others))
}

export function forgetReadings() {
  try {
    indexedDB.deleteDatabase(OFFLINE_DB_NAME)
  } catch {
    // A browser that lets no site keep anything has nothing to forget.
  }
}

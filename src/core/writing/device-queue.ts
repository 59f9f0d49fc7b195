import type { Json } from '../database.types.ts'

/** A change that can wait on the device until the backend is reached again: its kind and all that it needs. */
export interface WaitingChange {
  /** The same for each try, so that the backend does it once. */
  id: string
  tournament_id: string
  action: string
  payload: { [field: string]: Json | undefined }
}

/**
 * Stores a change on the device, and fails when there is no room. `hasArrived` is called once the change has
 * been sent and the screens have read what became of it: until then they go on showing what is expected.
 */
export type KeepWaiting = (change: WaitingChange, hasArrived: () => void) => Promise<unknown>

let keep: KeepWaiting | undefined

/** The offline room plugs in here; without it a change without connection fails like any other. */
export const connectDeviceQueue = (next: KeepWaiting | undefined) => {
  keep = next
}

export const getDeviceQueue = () => keep

import { WAITING_COPY } from '@/core/writing/device-queue.ts'
import type { OfflineAction } from './action.ts'

/**
 * What waits on this device, once more beside the database: a browser that is short of room throws that away as a
 * whole, and people clear it.
 */
let copy: readonly OfflineAction[] | undefined

export function copyWaiting(actions: readonly OfflineAction[]) {
  copy = actions
  try {
    if (actions.length) localStorage.setItem(WAITING_COPY, JSON.stringify(actions))
    else localStorage.removeItem(WAITING_COPY)
  } catch {
    // Without storage there is still the copy in memory.
  }
}

/** Whoever signed out wants nothing sent in his name. */
export const forgetWaitingCopy = () => {
  copy = undefined
}

export const readWaitingCopy = (): readonly OfflineAction[] =>
  copy ?? JSON.parse(localStorage.getItem(WAITING_COPY) ?? '[]')

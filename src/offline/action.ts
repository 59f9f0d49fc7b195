import type { WaitingChange } from '@/core/writing/device-queue.ts'

/** A change that waits on this device, or one that the backend refused and nobody has read about yet. */
export interface OfflineAction extends WaitingChange {
  /** Who made it: nobody else may send it. */
  account_id: string
  /** By the backend's time, in milliseconds. */
  timestamp: number
  /** That time was only what the device took for it: the page had not heard from the backend. */
  isTimeGuessed?: boolean
  /** Why the backend refused it. */
  refusal?: string
}

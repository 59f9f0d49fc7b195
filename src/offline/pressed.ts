import { randomId } from '@/core/random-id.ts'
import { onItsWay, type WaitingChange } from '@/core/writing/device-queue.ts'
import type { OfflineAction } from './action.ts'
import { OfflineStore } from './store.ts'

const PREFIX = 'tavrello_pressed_'
const OWN = PREFIX + randomId()

/**
 * What was pressed on a slow line and isn't answered yet goes with its page: somebody loads that anew, or a phone throws it away.
 * It is left on the device then, for the next page. Call the result to stop.
 */
export function leavePressed(toAction: (change: WaitingChange) => OfflineAction) {
  const leave = () => {
    const left = [...onItsWay.values()].map(toAction)
    // Answered while nobody looked, it is no longer of interest.
    if (left.length) localStorage.setItem(OWN, JSON.stringify(left))
    else localStorage.removeItem(OWN)
  }
  const look = () => (document.hidden ? leave() : localStorage.removeItem(OWN))
  addEventListener('pagehide', leave)
  document.addEventListener('visibilitychange', look)
  return () => {
    removeEventListener('pagehide', leave)
    document.removeEventListener('visibilitychange', look)
  }
}

/** Takes up what earlier pages have left: what did arrive is known by its key, and not done again. */
export async function takeUpPressed(accountId: string) {
  const known = new Set((await OfflineStore.getActions())?.map(({ id }) => id))
  for (const key of Object.keys(localStorage)) {
    if (!key.startsWith(PREFIX) || key === OWN) continue
    const left: OfflineAction[] = JSON.parse(localStorage.getItem(key) ?? '[]')
    if (left[0]?.account_id !== accountId) continue
    for (const action of left) if (!known.has(action.id)) await OfflineStore.queueAction(action)
    localStorage.removeItem(key)
  }
}

import { BACKEND_URL } from '../site/settings.ts'

/** The computer that the backend runs on needs no network to reach it. */
const isBackendHere = /^(localhost|127(\.\d+){3}|\[::1\])$/.test(new URL(BACKEND_URL).hostname)

let isConnected = globalThis.navigator?.onLine ?? true
const listeners = new Set<(isOnline: boolean) => void>()

const doesBackendAnswer = () =>
  fetch(`${BACKEND_URL}/health`, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

async function look() {
  const next = navigator.onLine || (isBackendHere && (await doesBackendAnswer()))
  if (next === isConnected) return
  isConnected = next
  for (const listener of listeners) listener(next)
}

globalThis.addEventListener?.('online', look)
globalThis.addEventListener?.('offline', look)
if (!isConnected) look()

/** Whether there is a way to the backend, as far as the device knows. */
export const isOnline = () => isConnected

/** Tells when that changes. The result ends it. */
export function onConnection(listener: (isOnline: boolean) => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

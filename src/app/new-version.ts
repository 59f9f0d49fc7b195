import { useSyncExternalStore } from 'react'
import { isOnline, onConnection } from '@/core/backend/connection.ts'
import { pause } from '@/core/pause.ts'

/** After the start: what the page shows first asks for its data and pictures only then. */
const PAGE_FIRST_MS = 3000

/** Keeps the whole application. Its name is that of earlier versions, whose open pages ask for what follows them. */
const WHOLE = '/service-worker.js'
/** Named so, it keeps what this device has used. */
const USED = `${WHOLE}?used`

/** Whoever directs has to reach every screen of the evening without a connection. */
let isWhole = /^\/(club-admin|vovivudu)/.test(location.pathname)
let isRegistered = false

async function registerWorker() {
  const known = await navigator.serviceWorker.getRegistration()
  const worker = known?.installing ?? known?.waiting ?? known?.active
  // In earlier versions every device kept everything, under this name.
  if (worker && !worker.scriptURL.endsWith(USED)) isWhole ||= !(await caches.has('application'))
  isRegistered = true
  return navigator.serviceWorker.register(isWhole ? WHOLE : USED)
}

/** Also for a director who has not opened his panel yet. */
export function keepWhole() {
  if (isWhole) return
  isWhole = true
  if (isRegistered) registerWorker().catch(() => {})
}

/** What came before the worker was there. */
function tellUsed() {
  const paths = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  navigator.serviceWorker.controller?.postMessage({ type: 'USED', paths })
}

/** The script that started this page. Every build gives it another name. */
const ownScript = document.querySelector<HTMLScriptElement>('script[type="module"][src]')?.getAttribute('src')

/** Whether the server has another version than this page. Fails when it doesn't answer. */
export async function isOutdated() {
  const page = await (await fetch('/', { cache: 'no-cache' })).text()
  if (!page.includes('id="root"')) throw new Error('somebody else answered')
  return !page.includes(`"${ownScript}"`)
}

/** Whether a newer version waits for this page to be loaded anew. */
let isWaiting = false
const listeners = new Set<() => void>()

function note(next: boolean) {
  isWaiting = next
  for (const redraw of listeners) redraw()
}

export const useNewVersion = () =>
  useSyncExternalStore(
    (listener) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    () => isWaiting,
  )

/** The person has seen that there is one. When he comes back to the page, he is told again. */
export const putOffNewVersion = () => note(false)

/**
 * Registers the worker that keeps the application for times without a connection. The worker of a new version
 * waits while this page still needs the files of the old one; reloading the page is all that is left to do then.
 */
export async function followVersions() {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  // A director's worker fetches the whole application: the page that is being opened goes first.
  if (document.readyState !== 'complete')
    await new Promise((loaded) => window.addEventListener('load', loaded, { once: true }))
  await pause(PAGE_FIRST_MS)
  const registration = await registerWorker().catch(() => null)
  // The connection has just gone, or the browser refuses: the next page tries again.
  if (!registration) return

  navigator.serviceWorker.addEventListener('controllerchange', tellUsed)
  tellUsed()

  const settle = async () => {
    const { waiting } = registration
    if (!waiting || !isOnline()) return
    const isOld = await isOutdated()
    if (!isOld) waiting.postMessage({ type: 'SKIP_WAITING' })
    note(isOld)
  }
  // Without an answer the worker goes on waiting until the next occasion.
  const trySettling = () => settle().catch(() => {})

  const awaitInstalled = () => registration.installing?.addEventListener('statechange', trySettling)
  registration.addEventListener('updatefound', awaitInstalled)
  awaitInstalled()
  const lookForNewer = () => registration.update().then(trySettling, () => {})
  document.addEventListener('visibilitychange', () => document.hidden || lookForNewer())
  // A server that was away may have come back as a newer one.
  onConnection((isBack) => isBack && lookForNewer())
  trySettling()
}

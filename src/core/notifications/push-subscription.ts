import { serviceWorkers } from '@/core/device/service-workers.ts'
import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { pause } from '../pause.ts'
import { PUSH_KEY } from '../site/settings.ts'
import { unwrap } from '../writing/write.ts'

const log = createLogger('PushSubscription')

/** On a first visit the worker fetches the whole application before it starts. */
const LONGEST_START_MS = 20_000

export const isPushSupported = () =>
  'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window

async function findSubscription() {
  const worker = await serviceWorkers()?.getRegistration()
  return (await worker?.pushManager.getSubscription()) ?? null
}

/** The signed-in person's devices; those of others are not found. */
const ownDevices = () => backendClient.from('push_subscriptions')

/** A subscription takes pushes that are signed with one key alone. The platform may have got another one since. */
function hasPresentKey({ options }: PushSubscription): boolean {
  const key = options?.applicationServerKey
  if (!key) return true
  const text = btoa(String.fromCharCode(...new Uint8Array(key)))
  return text.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '') === PUSH_KEY
}

/** Whether it is known as the signed-in person's. Without an answer the browser's word counts. */
async function isListed({ endpoint }: PushSubscription): Promise<boolean> {
  const { data } = await ownDevices().select('id').eq('endpoint', endpoint)
  return !data || data.length > 0
}

/** Whether this device gets pushes, and for the signed-in person: somebody else may have used it before him. */
export async function isPushSubscribed(): Promise<boolean> {
  try {
    const subscription = await findSubscription()
    return subscription !== null && hasPresentKey(subscription) && (await isListed(subscription))
  } catch {
    return false
  }
}

async function getPushServiceWorker(): Promise<ServiceWorkerRegistration | undefined> {
  if (!('serviceWorker' in navigator)) {
    log.warn('Service Workers not supported')
    return undefined
  }
  try {
    return (
      (await navigator.serviceWorker.getRegistration()) ??
      (await navigator.serviceWorker.register('/sw-push.js'))
    )
  } catch (error) {
    log.error('SW registration failed:', error)
    return undefined
  }
}

/**
 * Has pushes for the account, and for its player where he is known, sent to this device too; the browser asks the
 * person first. Never throws; false when it came to nothing.
 */
export async function subscribePush(accountId: string, playerId?: string): Promise<boolean> {
  try {
    const worker = await getPushServiceWorker()
    if (!worker) return false
    if (!worker.active) await Promise.race([navigator.serviceWorker.ready, pause(LONGEST_START_MS)])
    const earlier = await worker.pushManager.getSubscription()
    const isUseless = earlier !== null && !hasPresentKey(earlier)
    if (isUseless) await earlier.unsubscribe()
    const subscription =
      (!isUseless && earlier) ||
      (await worker.pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: PUSH_KEY }))
    const { endpoint } = subscription
    const { p256dh = '', auth = '' } = subscription.toJSON().keys ?? {}
    // An earlier row of the same device makes way for it.
    await unwrap(ownDevices().insert({ user_id: accountId, player_id: playerId, endpoint, p256dh, auth }))
    return true
  } catch (error) {
    log.error('Push subscription failed:', error)
    return false
  }
}

/** Ends the pushes to this device. Never throws; false when it still gets them. */
export async function unsubscribePush(): Promise<boolean> {
  try {
    const subscription = await findSubscription()
    if (!subscription) return true
    if (!(await subscription.unsubscribe())) return false
    // A row that stays goes with the session here, or with the first push that doesn't arrive.
    const { error } = await ownDevices().delete().eq('endpoint', subscription.endpoint)
    if (error) log.warn('The device is still listed:', error)
    return true
  } catch (error) {
    log.error('Push unsubscribe failed:', error)
    return false
  }
}

async function renewOld(accountId: string) {
  const subscription = await findSubscription()
  if (subscription && !hasPresentKey(subscription) && (await isListed(subscription)))
    await subscribePush(accountId)
}

/**
 * Keeps a device subscribed that was: a browser may give it another address at any time, and the worker tells of it; the
 * platform may have another key. Call the result to stop.
 */
export function followRenewals(accountId: string): () => void {
  renewOld(accountId).catch((error) => log.warn('Not renewed:', error))
  const renew = ({ data }: MessageEvent) => {
    if (data?.type === 'PUSH_SUBSCRIPTION_CHANGED') subscribePush(accountId)
  }
  serviceWorkers()?.addEventListener('message', renew)
  return () => serviceWorkers()?.removeEventListener('message', renew)
}

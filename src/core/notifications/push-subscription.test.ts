/*
 * Runs the push subscription functions against a stubbed service worker, push manager and `fetch`.
 * `fetch` picks its answer from `ANSWERS` by method and records each request in `requests`, which
 * is emptied before each test. Other state carries over, so the order of the tests matters: the
 * device is unlisted at first, and listed from the second test on.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { followRenewals, isPushSubscribed, subscribePush, unsubscribePush } from './push-subscription.ts'

/**
 * The address has a query of its own, so the last check on it shows that it is escaped within the
 * filter.
 */
const endpoint = 'https://push.example/device?a=b'
const ANSWERS: Record<string, object> = { GET: [], POST: {}, DELETE: {} }
const requests: { method: string; address: URL; body: unknown }[] = []
/** As browsers give it, and as the settings write it. */
const options = { applicationServerKey: new Uint8Array([251, 255, 1]).buffer }
const subscription = {
  endpoint,
  options,
  toJSON: () => ({ endpoint, keys: { p256dh: 'key', auth: 'secret' } }),
  unsubscribe: vi.fn(async () => true),
}
const pushManager = {
  getSubscription: vi.fn(async (): Promise<typeof subscription | null> => subscription),
  subscribe: vi.fn(async () => subscription),
}

// The registration already has an `active` worker, so `subscribePush` neither registers one nor
// waits for it to start.
vi.stubGlobal('navigator', {
  onLine: true,
  serviceWorker: { getRegistration: async () => ({ active: {}, pushManager }), addEventListener() {} },
})
vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit = {}) => {
  requests.push({ method, address: new URL(address), body: body && JSON.parse(String(body)) })
  return Response.json(ANSWERS[method])
})
// `PUSH_KEY` contains both `-` and `_`, so both replacements in `hasPresentKey` are needed for a
// match.
vi.mock('../site/settings.ts', () => ({
  BACKEND_URL: 'http://backend',
  BACKEND_ANON_KEY: 'key',
  PUSH_KEY: '-_8B',
}))
vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  requests.length = 0
})

it('stores the device that the browser has subscribed already', async () => {
  expect(await subscribePush('account')).toBe(true)
  expect(pushManager.subscribe).not.toHaveBeenCalled()
  expect(requests[0]?.body).toEqual({ user_id: 'account', endpoint, p256dh: 'key', auth: 'secret' })
})

it('is no subscription of his when somebody else made it on this device', async () => {
  expect(await isPushSubscribed()).toBe(false)
  // This answer stays for the tests below; `renewOld` renews only a device that is listed.
  ANSWERS.GET = [{ id: 'row' }]
  expect(await isPushSubscribed()).toBe(true)
})

it('subscribes a device anew whose pushes were signed with an earlier key', async () => {
  const old = { ...subscription, options: { applicationServerKey: new Uint8Array([1]).buffer } }
  // Not just once: `isPushSubscribed`, `renewOld` and `subscribePush` each ask for the
  // subscription.
  pushManager.getSubscription.mockResolvedValue(old)
  expect(await isPushSubscribed()).toBe(false)
  followRenewals('account')
  // `followRenewals` returns before the renewal is done and gives no promise for it, so the test
  // polls for the insert.
  await expect.poll(() => requests.some(({ method }) => method === 'POST')).toBe(true)
  expect(old.unsubscribe).toHaveBeenCalledOnce()
  expect(pushManager.subscribe).toHaveBeenCalledOnce()
  pushManager.getSubscription.mockResolvedValue(subscription)
  // `old` was spread from `subscription`, so both share this mock and its count of calls.
  old.unsubscribe.mockClear()
})

it('keeps the device listed while the browser goes on taking pushes', async () => {
  subscription.unsubscribe.mockResolvedValueOnce(false)
  expect(await unsubscribePush()).toBe(false)
  // The row is deleted only after the browser has let go of the subscription, so a refusal sends
  // no request.
  expect(requests).toEqual([])
  expect(await unsubscribePush()).toBe(true)
  expect(requests[0]?.address.searchParams.get('endpoint')).toBe(`eq.${endpoint}`)
})

it('says when the person or the browser refuses', async () => {
  // With no earlier subscription, `subscribePush` has to ask the browser, whose rejection it turns
  // into `false`.
  pushManager.getSubscription.mockResolvedValueOnce(null)
  pushManager.subscribe.mockRejectedValueOnce(new DOMException('denied', 'NotAllowedError'))
  expect(await subscribePush('account')).toBe(false)
})

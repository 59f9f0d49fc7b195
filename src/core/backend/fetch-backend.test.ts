/*
 * Runs `fetchBackend` against a stubbed global `fetch` on fake timers, so that half a minute of
 * waiting and repeating costs no real time. Tests decide what the stub answers, start a request,
 * move the clock where waiting matters, and look at the result, at how often it went out or at
 * what `isOnline` says. What is known of the connection outlasts a test, so the backend must be
 * seen online again before the next one begins.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { failureText } from '../writing/write.ts'
import { hasNetwork, isOnline, onConnection } from './connection.ts'
import { fetchBackend } from './fetch-backend.ts'
import { forgetEarlierDeeds } from './same-deed.ts'

type Answer = (signal?: AbortSignal | null) => Promise<Response>

const say = (status: number, type: string, body = '1') =>
  new Response(body, { status, headers: { 'content-type': type } })
const gone: Answer = async () => {
  throw new TypeError('Failed to fetch')
}
/**
 * Settles only when its signal aborts, and then fails with the signal's reason; without a signal
 * it would wait forever.
 */
const silent: Answer = (signal) =>
  new Promise((_, failed) => signal?.addEventListener('abort', () => failed(signal.reason)))

let answer: Answer = gone
const rest = 'http://backend/rest/v1/tournaments'

// One clock for all tests: the connection remembers when it was last heard.
vi.useFakeTimers()
beforeEach(() => {
  // `answer` is looked up at each call, so a test can change it midway. The stub is set anew
  // because some tests put their own in its place.
  vi.stubGlobal('fetch', (_: string, init?: RequestInit) => answer(init?.signal))
})

/** The backend is there again, and has been noticed. */
afterEach(async () => {
  answer = async () => say(200, 'application/json')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(isOnline()).toBe(true)
})

// The last column is what `hasNetwork` says. Neither a status of 200 nor JSON is enough to count
// as the backend, as the hotel and the 503 show.
it.each<[string, Answer, boolean]>([
  ['nobody answers the call', gone, false],
  ['a proxy answers for it', async () => say(502, 'text/html'), true],
  ['its database is away', async () => say(503, 'application/json'), true],
  ['the network of a hotel answers', async () => say(200, 'text/html', '<h1>Wi-Fi</h1>'), true],
])('the backend is away when %s', async (_, given, isAnswered) => {
  answer = given
  await expect(fetchBackend(rest)).rejects.toThrow()
  expect([isOnline(), hasNetwork()]).toEqual([false, isAnswered])
})

it('says within eight seconds that nothing answers, and ends what waits', async () => {
  answer = silent
  const lost = vi.fn()
  const stop = onConnection(lost)
  // Attached before the clock moves, or the rejection would come while nobody handles it. A read
  // is given up once offline and after more than 5500 ms.
  const ended = expect(fetchBackend(rest)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(8000)
  expect(lost).toHaveBeenCalledWith(false)
  await vi.advanceTimersByTimeAsync(8000)
  await ended
  stop()
})

it('lets a busy backend and a function with bad news be', async () => {
  answer = async () => say(502, 'application/json')
  expect((await fetchBackend('http://backend/functions/v1/phone-auth')).status).toBe(502)
  answer = async () => {
    await new Promise((passed) => setTimeout(passed, 3000))
    return say(200, 'application/json')
  }
  const late = fetchBackend(rest)
  await vi.advanceTimersByTimeAsync(3000)
  expect((await late).ok).toBe(true)
  expect(isOnline()).toBe(true)
})

it('asks a backend only once that is slow to answer anything', async () => {
  let sent = 0
  vi.stubGlobal('fetch', async (address: string) => {
    const isRead = address === rest
    if (isRead) sent++
    // With an answer time of 2500 ms, a repeat has to wait for 4 × 2500 = 10,000 ms, and this read
    // is done after 9000.
    await new Promise((passed) => setTimeout(passed, isRead ? 9000 : 2500))
    return say(200, 'application/json')
  })
  const reading = fetchBackend(rest)
  await vi.advanceTimersByTimeAsync(9000)
  expect([(await reading).ok, sent]).toEqual([true, 1])
})

const posted = { method: 'POST', body: '{}' }

it.each<[string, RequestInit, number]>([
  ['rest/v1/rpc/get_live_changes', posted, 2],
  ['auth/v1/token?grant_type=refresh_token', posted, 2],
  ['rest/v1/tournaments?id=eq.1', { method: 'PATCH', body: '{}' }, 2],
  ['auth/v1/signup', posted, 2],
  ['storage/v1/object/gallery', { method: 'DELETE', body: '{}' }, 1],
])('while others are answered, %s is sent again only where that does no harm', async (path, init, times) => {
  let sent = 0
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit) => {
    // `change` adds `press=` to an address under `/auth/`, so the whole address can't be compared.
    if (!address.includes(path)) return Promise.resolve(say(200, 'application/json'))
    sent++
    return sent === 1 ? silent(signal) : Promise.resolve(say(200, 'application/json', '2'))
  })
  const [answered, failed] = [vi.fn(), vi.fn()]
  fetchBackend(`http://backend/${path}`, init).then(answered, failed)
  await vi.advanceTimersByTimeAsync(30_000)
  // Two sendings give [2, 1, 0]. The storage address knows no keys, so it gives [1, 0, 1] once its
  // 22 seconds are over.
  expect([sent, answered.mock.calls.length, failed.mock.calls.length]).toEqual([times, times - 1, 2 - times])
})

it('ends a change without an answer in half a minute; who presses again then does the same', async () => {
  const keys: (string | null)[] = []
  let loses = true
  vi.stubGlobal('fetch', async (address: string, { headers, signal }: RequestInit) => {
    if (address.includes('get_backend_time')) return say(200, 'application/json')
    keys.push(new Headers(headers).get('idempotency-key'))
    if (loses) return keys.length % 2 ? silent(signal) : gone()
    return say(200, 'application/json')
  })
  const press = async (body = '{"is_archived":true}') => {
    const ended = fetchBackend(rest, { method: 'PATCH', body }).then(
      () => 'done',
      (error) => failureText(error),
    )
    await vi.advanceTimersByTimeAsync(30_000)
    return ended
  }
  // Empties `keys`, so that each count covers just the presses since the last one.
  const countKeys = () => new Set(keys.splice(0)).size

  expect(await press()).toMatch('дважды это не запишется')
  expect(keys.length).toBeGreaterThan(2)
  loses = false
  expect(await press()).toBe('done')
  expect(countKeys()).toBe(1)
  expect(await press()).toBe('done')
  expect(countKeys()).toBe(1)

  // Archived without an answer, restored and archived again.
  loses = true
  await press()
  loses = false
  await press('{"is_archived":false}')
  forgetEarlierDeeds()
  await press()
  // Had the third press taken the key of the first again, this would be 2.
  expect(countKeys()).toBe(3)
})

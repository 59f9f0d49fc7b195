import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { hasNetwork, isOnline, onConnection } from './connection.ts'
import { fetchBackend } from './fetch-backend.ts'

type Answer = (signal?: AbortSignal | null) => Promise<Response>

const say = (status: number, type: string, body = '1') =>
  new Response(body, { status, headers: { 'content-type': type } })
const gone: Answer = async () => {
  throw new TypeError('Failed to fetch')
}
const silent: Answer = (signal) =>
  new Promise((_, failed) => signal?.addEventListener('abort', () => failed(signal.reason)))

let answer: Answer = gone
const rest = 'http://backend/rest/v1/tournaments'

// One clock for all tests: the connection remembers when it was last heard.
vi.useFakeTimers()
beforeEach(() => {
  vi.stubGlobal('fetch', (_: string, init?: RequestInit) => answer(init?.signal))
})

/** The backend is there again, and has been noticed. */
afterEach(async () => {
  answer = async () => say(200, 'application/json')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(isOnline()).toBe(true)
})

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
    await new Promise((passed) => setTimeout(passed, isRead ? 9000 : 2500))
    return say(200, 'application/json')
  })
  const reading = fetchBackend(rest)
  await vi.advanceTimersByTimeAsync(9000)
  expect([(await reading).ok, sent]).toEqual([true, 1])
})

it.each<[string, RequestInit, number]>([
  ['rpc/get_live_changes', { method: 'POST', body: '{}' }, 2],
  ['token?grant_type=refresh_token', { method: 'POST', body: '{}' }, 2],
  ['rpc/eliminate_player', { method: 'POST', body: `{"p_key":"${crypto.randomUUID()}"}` }, 2],
  ['rpc/change_shared_setting', { method: 'POST', body: '{"p_key":"rating"}' }, 1],
  ['rpc/book', { method: 'POST', body: '{"p_key":null}' }, 1],
])('while others are answered, %s is sent again only where that does no harm', async (path, init, times) => {
  let sent = 0
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit) => {
    if (!address.endsWith(path)) return Promise.resolve(say(200, 'application/json'))
    sent++
    return sent === 1 ? silent(signal) : Promise.resolve(say(200, 'application/json', '2'))
  })
  const answer = vi.fn()
  const caller = new AbortController()
  fetchBackend(`http://backend/rest/v1/${path}`, { ...init, signal: caller.signal }).then(answer, () => {})
  await vi.advanceTimersByTimeAsync(30_000)
  expect([sent, answer.mock.calls.length]).toEqual([times, times - 1])
  caller.abort()
})

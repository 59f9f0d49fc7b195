/*
 * Runs both ways of calling a function over a stubbed `fetch`, which takes its replies from the
 * queue `answers` and notes each `authorization` header in `bearers`. Once the queue is empty,
 * every request is refused with 400.
 */
import { expect, it, vi } from 'vitest'
import { callFunction, invokeEdgeFunctionWithRetry } from './call-function.ts'

vi.mock('./account.ts', () => ({ renewSession: async () => ({ access_token: 'own token' }) }))

const answers: Response[] = []
const bearers: (string | null)[] = []
vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
  bearers.push(new Headers(headers).get('authorization'))
  return answers.shift() ?? Response.json({ error: 'Код устарел' }, { status: 400 })
})
vi.spyOn(console, 'warn').mockImplementation(() => {})

const failing = () => Response.json({ error: 'Сбой' }, { status: 500 })

it('repeats after failures of the server, never after a refusal', async () => {
  // With two retries, the third attempt is the last one allowed, and it succeeds.
  answers.push(failing(), failing(), Response.json({ id: 1 }))
  expect(await invokeEdgeFunctionWithRetry('calculate-elo', {}, 2, 1)).toEqual({
    data: { id: 1 },
    error: null,
  })
  expect(await invokeEdgeFunctionWithRetry('calculate-elo', {}, 2, 1)).toEqual({
    data: { error: 'Код устарел' },
    error: new Error('HTTP 400: {"error":"Код устарел"}'),
  })
  // Three requests for the first call and one for the second: the 400 was not repeated.
  expect(bearers).toEqual(Array(4).fill('Bearer own token'))
})

it('throws the reason of a refusal, and speaks for nobody where people sign in', async () => {
  bearers.length = 0
  await expect(callFunction('telegram-auth', {})).rejects.toThrow(/^Код устарел$/)
  // A body with `error` counts as a refusal even under status 200, and its `message` goes before
  // its `error`.
  answers.push(Response.json({ error: 'DNS not configured', message: 'У домена нет A-записи' }))
  await expect(callFunction('phone-auth', {})).rejects.toThrow(/^У домена нет A-записи$/)
  // An empty body gives no reason, so the words from `refusal` are thrown.
  answers.push(new Response('{}', { status: 403 }))
  await expect(callFunction('phone-auth', {}, { refusal: 'Неверный код' })).rejects.toThrow('Неверный код')
  // What a broken server says of itself is no reason, and the code may well be right.
  answers.push(Response.json({ error: 'The function failed' }, { status: 500 }))
  await expect(callFunction('phone-auth', {}, { refusal: 'Неверный код' })).rejects.toThrow(/^HTTP 500/)
  expect(bearers).not.toContain('Bearer own token')
})

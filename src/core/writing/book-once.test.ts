import { expect, it, vi } from 'vitest'
import { sendOnce } from './book-once.ts'

vi.mock('@/ui/feedback/toast.ts', () => ({ toast: { info: vi.fn() } }))
vi.mock('../backend/backend-client.ts', () => ({ backendClient: {} }))
vi.mock('../pause.ts', () => ({ pause: async () => {} }))
vi.useFakeTimers()

/** The answers that get lost are the first ones. */
function backend(lost: number, refusal?: Error) {
  const keys: string[] = []
  const send = async (key: string) => {
    keys.push(key)
    if (keys.length <= lost) throw new TypeError('Failed to fetch')
    if (refusal) throw refusal
    return new Set(keys).size
  }
  return { keys, send }
}

it('sends an amount under one key until an answer comes, also when it is pressed again', async () => {
  const { keys, send } = backend(4)
  await expect(sendOnce(['credits', 100], send)).rejects.toThrow('Ответ не пришёл')
  expect(await sendOnce(['credits', 100], send)).toBe(1)
  expect(keys).toHaveLength(5)
  expect(await sendOnce(['credits', 100], send)).toBe(2)
})

it('takes another amount, one long after and one after a refusal for another booking', async () => {
  const { keys, send } = backend(6)
  await expect(sendOnce('a', send)).rejects.toThrow()
  await expect(sendOnce('b', send)).rejects.toThrow()
  vi.advanceTimersByTime(600_000)
  await sendOnce('a', send)
  expect(new Set(keys).size).toBe(3)
  // What was lost last counts, however long ago another one was.
  const twice = backend(3)
  await expect(sendOnce('d', twice.send)).rejects.toThrow()
  vi.advanceTimersByTime(200_000)
  await sendOnce('d', twice.send)
  const again = backend(3)
  await expect(sendOnce('d', again.send)).rejects.toThrow()
  vi.advanceTimersByTime(200_000)
  await sendOnce('d', again.send)
  expect(new Set(again.keys).size).toBe(1)
  const refusing = backend(1, new Error('no'))
  await expect(sendOnce('c', refusing.send)).rejects.toThrow('no')
  await expect(sendOnce('c', refusing.send)).rejects.toThrow('no')
  expect(new Set(refusing.keys).size).toBe(2)
})

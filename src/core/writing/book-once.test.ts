/*
 * Retries bookings against a fake backend that loses its first answers, to pin down when
 * `sendOnce` keeps a key and when it takes a new one. The fake notes the key of each try and
 * answers with how many differ: 1 means one booking, however often it was sent, and 2 means a
 * second one. Timers are faked, because the notice and the lifetime of a key both hang on them.
 */
import { expect, it, vi } from 'vitest'
import { toast } from '@/ui/feedback/toast.ts'
import { unanswered } from '../backend/connection.ts'
import { forgetDeedsOf, forgetEarlierDeeds } from '../backend/same-deed.ts'
import { sendOnce } from './book-once.ts'

vi.mock('@/ui/feedback/toast.ts', () => ({ toast: { info: vi.fn() } }))
vi.mock('../backend/backend-client.ts', () => ({ backendClient: {} }))
vi.useFakeTimers()

/** The answers that get lost are the first ones. */
function backend(lost: number, refusal?: Error) {
  const keys: string[] = []
  const send = async (key: string) => {
    keys.push(key)
    if (keys.length <= lost) throw unanswered()
    if (refusal) throw refusal
    return new Set(keys).size
  }
  return { keys, send }
}

it('books an amount once that is pressed again without an answer, and says so', async () => {
  const { send } = backend(2)
  await expect(sendOnce(['credits', 100], send)).rejects.toThrow('no answer')
  // Whatever else is done meanwhile.
  await sendOnce('another', backend(0).send)
  // A deed still without an answer has to outlive this, or the third try would give 2.
  forgetEarlierDeeds()
  await expect(sendOnce(['credits', 100], send)).rejects.toThrow('no answer')
  expect(await sendOnce(['credits', 100], send)).toBe(1)
  vi.runAllTimers()
  expect(toast.info).toHaveBeenCalledOnce()
  // The answer has closed the deed, so the same amount now gets a second key.
  expect(await sendOnce(['credits', 100], send)).toBe(2)
})

it('takes another amount, one long after and one after a refusal for another booking', async () => {
  const { keys, send } = backend(2)
  await expect(sendOnce('a', send)).rejects.toThrow()
  await expect(sendOnce('b', send)).rejects.toThrow()
  vi.advanceTimersByTime(600_000)
  await sendOnce('a', send)
  // One key for `b` and two for `a`, whose first was given up within the ten minutes.
  expect(new Set(keys).size).toBe(3)
  const refusing = backend(1, new Error('no'))
  await expect(sendOnce('c', refusing.send)).rejects.toThrow('no answer')
  await expect(sendOnce('c', refusing.send)).rejects.toThrow('no')
  await expect(sendOnce('c', refusing.send)).rejects.toThrow('no')
  // The try after the lost answer repeats its key; the refusal ends that deed, so the third try
  // brings a new one.
  expect(new Set(refusing.keys).size).toBe(2)
})

it('books anew what was taken back, though nobody ever heard of the first time', async () => {
  const { send } = backend(1)
  await expect(sendOnce(['table 1', 400], send)).rejects.toThrow('no answer')
  forgetDeedsOf('table 1')
  expect(await sendOnce(['table 1', 400], send)).toBe(2)
})

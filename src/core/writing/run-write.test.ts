/*
 * Runs `runWrite` with a real query cache and real undo bookkeeping, while toasts, failure kinds
 * and the connection are faked. The first tests follow a number on screen from the expected value
 * to the stored one, or back after a refusal. The next ones press several changes without awaiting
 * them, to fix the order of sending, the dropping of double presses and the moment at which an
 * undo takes effect. The last lets a send fail for want of a connection and looks at what is
 * handed to the device queue.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { afterEach, expect, test, vi } from 'vitest'
import { toast } from '@/ui/feedback/toast.ts'
import { openWay, undoLatest } from '@/ui/feedback/undo.ts'
import { pause } from '../pause.ts'
import { connectDeviceQueue } from './device-queue.ts'
import { expectChange, readShown } from './expected-changes.ts'
import { runWrite } from './run-write.ts'

// `beginDeed` stays real, since `undoLatest` could otherwise not know of a deed that has no answer
// yet.
vi.mock('@/ui/feedback/toast.ts', async () => ({
  toast: { success: vi.fn(), info: vi.fn(), warning: vi.fn(), error: vi.fn() },
  beginDeed: (await vi.importActual<typeof import('@/ui/feedback/undo.ts')>('@/ui/feedback/undo.ts'))
    .noteDeed,
}))
vi.mock('../reading/live-reading.ts', () => ({ liveReadingOf: () => ({ noteChanged: vi.fn() }) }))
// Failures are told apart by their message alone: 'fetch failed' counts as a lost connection,
// anything else as an ordinary failure.
vi.mock('./write.ts', () => ({
  Refused: class extends Error {},
  failureText: String,
  isDoneAlready: () => false,
  isUnreachable: (error: Error) => error.message === 'fetch failed',
}))
vi.mock('../backend/connection.ts', () => ({ isOnline: () => true }))

const key = ['stack']

/** A screen that shows a number which the backend keeps. */
async function openScreen() {
  const backend = { stored: 1 }
  const queries = new QueryClient({ defaultOptions: { queries: { networkMode: 'always' } } })
  // The subscription keeps the query in use, so that it is read again once a write has made it
  // stale.
  new QueryObserver(queries, { queryKey: key, queryFn: async () => backend.stored }).subscribe(() => {})
  await expect.poll(() => queries.getQueryData(key)).toBe(1)
  return { backend, queries, shown: () => readShown<number>(queries, key) }
}

const expected = [expectChange<number>(key, () => 2)]

// The queue is shared by the whole module and would stay plugged in for later tests.
afterEach(() => connectDeviceQueue(undefined))

test('a change shows at once, and stays until what is stored has been read', async () => {
  const { backend, queries, shown } = await openScreen()
  const run = runWrite(queries, {
    expected,
    send: async () => {
      expect(shown()).toBe(2)
      // Differs from the expected 2 on purpose, so that the screen tells which of the two it
      // shows: 1 at first, then 2, and 3 after the new reading.
      backend.stored = 3
      return true
    },
  })
  expect(shown()).toBe(2)
  expect(await run).toBe(true)
  // The answer alone doesn't take the expected change off: the cache may still hold the old 1,
  // which would flash up.
  expect(shown()).toBe(2)
  await expect.poll(() => shown()).toBe(3)
})

test('a refused change is taken back; a second tap on the same change does nothing', async () => {
  const { queries, shown } = await openScreen()
  const send = vi.fn(async () => {
    throw new Error('no')
  })
  // Both start before either is answered. The first gives undefined because it failed, the second
  // because it was never sent.
  const runs = [1, 2].map(() => runWrite(queries, { name: 'refused', expected, send }))
  expect(await Promise.all(runs)).toEqual([undefined, undefined])
  expect(send).toHaveBeenCalledTimes(1)
  expect(shown()).toBe(1)
})

test('whatever is pressed goes out in its order, the same press only once until it is answered', async () => {
  const queries = new QueryClient()
  const sent: number[] = []
  const send = (seat: number, answerMs: number) => async () => {
    await pause(answerMs)
    sent.push(seat)
    return seat
  }
  const press = (seat: number, answerMs: number) =>
    runWrite(queries, { name: 'seat', content: { seat }, send: send(seat, answerMs) })
  // The second press repeats the one just before it and is dropped. The fourth is the same as
  // well, but seat 8 was pressed in between, so it counts as a new wish.
  const answers = [press(1, 20), press(1, 1), press(8, 10), press(1, 1)]
  expect(await Promise.all(answers)).toEqual([1, undefined, 8, 1])
  await press(1, 1)
  expect(sent).toEqual([1, 8, 1, 1])
})

test('a slip seen at once is taken back as soon as it is answered, and the deeds before it one press later each', async () => {
  const queries = new QueryClient()
  const back: string[] = []
  const publish = () => runWrite(queries, { send: () => pause(5), done: () => undefined })
  const exclude = (name: string) =>
    runWrite(queries, {
      send: () => pause(5),
      isUndoable: true,
      done: () => {
        // As the toast does it that shows the offer.
        const close = openWay(() => {
          // Closed before the undo itself is sent, so that the next `undoLatest` reaches the deed
          // before this one.
          close()
          back.push(name)
          publish()
        }, true)
        return undefined
      },
    })
  await exclude('Барон')
  await exclude('Маркиз')
  const slip = exclude('Граф')
  // 'Граф' has no answer yet and so no way back. The press is remembered and carried out when
  // `done` opens one.
  undoLatest()
  expect(back).toEqual([])
  await slip
  // What can't be taken back, such as an undo that is on its way, doesn't stand in between.
  publish()
  undoLatest()
  undoLatest()
  expect(back).toEqual(['Граф', 'Маркиз', 'Барон'])
})

test('a way back goes out when it was pressed, and not after what was pressed since', async () => {
  const queries = new QueryClient()
  const sent: string[] = []
  const press = (deed: string, done?: () => undefined) =>
    runWrite(queries, {
      line: 'entries',
      isUndoable: Boolean(done),
      // Only the slip passes `done`, so it alone can be undone; the shared `line` makes all three
      // wait for each other.
      send: async () => {
        await pause(5)
        sent.push(deed)
      },
      done,
    })
  press('slip', () => {
    openWay(() => press('way back'), true)
  })
  // Pressed before 'stack', though the way back only comes into being after the slip's answer. It
  // still keeps its place ahead of 'stack'.
  undoLatest()
  await press('stack')
  expect(sent).toEqual(['slip', 'way back', 'stack'])
})

test('a change whose answer never came waits on the device under the same id', async () => {
  const { queries } = await openScreen()
  const keep = vi.fn(async () => {})
  connectDeviceQueue({ keep, count: () => 0, send: async () => {} })
  const ids: string[] = []
  const whenOffline = { tournament_id: 't', action: 'update_chips', payload: { chips: 2 }, title: 'Стек' }
  const send = async (id: string) => {
    ids.push(id)
    throw new Error('fetch failed')
  }
  const answer = 3
  const offer = { label: 'Вернуть', accept: () => {} }
  const done = (stack: number) => [`Стек: ${stack}`, 'Анна', offer] as const
  // `answer` stands in for the backend's result: it is returned and worded by `done`, but isn't
  // part of what is kept.
  const write = { expected, send, done, whenOffline: { ...whenOffline, answer } }
  expect(await runWrite(queries, write)).toBe(answer)
  // The id must be the one already sent, because the backend may have done the change although its
  // answer was lost.
  expect(keep).toHaveBeenCalledWith({ id: ids[0], ...whenOffline })
  expect(toast.info).toHaveBeenCalledWith('Стек: 3', expect.stringContaining('Анна'), offer)
})

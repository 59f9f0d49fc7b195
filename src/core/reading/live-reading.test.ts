/*
 * Runs live readings through real query clients, while the module that tells of changes is
 * replaced by one that answers from memory. Following a subject then joins at once, and the tests
 * decide what was missed and when rows change. Readings are kept by key for as long as the module
 * lives, so each test uses a key of its own.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { expect, it, vi } from 'vitest'
import { pause } from '../pause.ts'
import { askAhead } from './ask-ahead.ts'
import { getMissedChanges, type Subject } from './live-changes.ts'
import { liveReadingOf } from './live-reading.ts'
import { queries as queriesOfPage } from './query-client.ts'

vi.mock('./live-changes.ts', () => ({
  LONGEST_ABSENCE_S: 540,
  getMissedChanges: vi.fn(async () => []),
  isHeardLate: (subject: Subject) => subject === 'site:gallery',
  followSubject(subject: Subject, { joined }: { joined(): void }) {
    // Joining happens inside follow(), so catching up starts before follow() returns. The gallery
    // never joins, which leaves only the path for subjects that are heard late.
    if (subject !== 'site:gallery') joined()
    return () => {}
  },
}))

it('misses no row when changes come faster than they can be read', async () => {
  const stored = ['a', 'b', 'c'].map((id) => ({ id, chips: 1 }))
  const read = async (ids = stored.map((row) => row.id)) => {
    // Copied before the pause: a change during the 50 ms is missing from the answer, as with a
    // slow backend.
    const rows = stored.filter((row) => ids.includes(row.id)).map((row) => ({ ...row }))
    await pause(50)
    return rows
  }
  const queries = new QueryClient({ defaultOptions: { queries: { networkMode: 'always' } } })
  const queryKey = ['entries']
  const reading = liveReadingOf(queryKey)
  const screen = new QueryObserver(queries, {
    queryKey,
    queryFn: ({ signal }) => reading.read(signal, queries.getQueryData(queryKey), read, read),
  })
  const leave = screen.subscribe(() => {})
  await queries.refetchQueries({ queryKey })

  const change = (at: number) => {
    Object.assign(stored[at] ?? {}, { chips: 2 })
    reading.noteChanged([stored[at]?.id ?? ''])
    // Cancels the reading under way, unlike the reading's own refresh. The aborted one never calls
    // done(), so its ids stay: the readings ask for a, then a and b, then all three.
    return queries.invalidateQueries({ queryKey })
  }
  change(0)
  await pause(25)
  change(1)
  // The first reading has ended by now, too late to be shown.
  await pause(40)
  await change(2)
  expect(screen.getCurrentResult().data).toEqual(stored)
  leave()
})

it('reads again what has changed while its screen was still being fetched', async () => {
  let chips = 1
  const read = async () => {
    const row = { chips }
    await pause(50)
    return row
  }
  const queryKey = ['entry']
  askAhead(queryKey, read)
  const reading = liveReadingOf(queryKey)
  const subjects = ['players:all'] as const
  // Needed for the second reading: following is what lets a finished reading ask for another when
  // changes are still waiting.
  const leave = reading.follow(queriesOfPage, queryKey, { subjects, gatherMs: 0, pollMs: 1000 })
  const screen = new QueryObserver(queriesOfPage, {
    queryKey,
    queryFn: ({ signal }) => reading.read(signal, undefined, read),
    staleTime: 60_000,
  })
  const close = screen.subscribe(() => {})
  chips = 2
  // The reading under way has already copied chips 1, and this change is newer than what it took.
  // Its done() leaves the change waiting, which brings the reading that finds 2; the stale time
  // alone would keep 1 on the screen.
  reading.noteChanged(null)
  await expect.poll(() => screen.getCurrentResult().data).toEqual({ chips: 2 })
  close()
  leave()
})

it('asks for all that has happened since a kept copy was read', () => {
  const queries = new QueryClient()
  const queryKey = ['texts']
  queries.setQueryData(queryKey, {}, { updatedAt: Date.now() - 240_000 })
  const subjects = ['page:home:content'] as const
  // Nothing was read under this key, so the time counts from the copy's own date: 240 s and the
  // margin of 60 make about 300, below the 540 above which the whole is read without asking.
  liveReadingOf(queryKey).follow(queries, queryKey, { subjects, gatherMs: 0, pollMs: 1000 })()
  expect(getMissedChanges).toHaveBeenCalledWith(
    subjects,
    expect.toSatisfy((seconds) => seconds >= 240),
  )
})

it('asks at once when a visitor comes back to a page, long before he is connected', async () => {
  const queryKey = ['gallery']
  const reading = liveReadingOf(queryKey)
  // A whole reading starts the stopwatch without which follow() would not ask before joining.
  await reading.read(new AbortController().signal, undefined, async () => [])
  const subjects = ['site:gallery'] as const
  reading.follow(new QueryClient(), queryKey, { subjects, gatherMs: 0, pollMs: 1000 })()
  expect(getMissedChanges).toHaveBeenLastCalledWith(subjects, expect.any(Number))
})

it('goes on asking for what was missed, and reading it, until it is there', async () => {
  const missed = vi.mocked(getMissedChanges)
  missed.mockRejectedValueOnce(new Error('no answer')).mockRejectedValueOnce(new Error('no answer'))
  missed.mockResolvedValueOnce([null])
  const answers = [async () => 118, () => Promise.reject(new Error('no answer')), async () => 115]
  const queryKey = ['players']
  const reading = liveReadingOf(queryKey)
  // Without retries by the client, only the reading's own polling can bring the next attempt.
  const queries = new QueryClient({ defaultOptions: { queries: { retry: false, networkMode: 'always' } } })
  const screen = new QueryObserver(queries, {
    queryKey,
    // A reading too many would find no answers left and show 0 instead of 115.
    queryFn: ({ signal }) => reading.read(signal, undefined, answers.shift() ?? (async () => 0)),
  })
  const close = screen.subscribe(() => {})
  await expect.poll(() => screen.getCurrentResult().data).toBe(118)
  const leave = reading.follow(queries, queryKey, { subjects: ['players:all'], gatherMs: 0, pollMs: 20 })
  await expect.poll(() => screen.getCurrentResult().data).toBe(115)
  // Nothing is missing any more, so nobody asks.
  await pause(50)
  const asked = missed.mock.calls.length
  // Five polling rounds of 20 ms would fit in here, had the interval not been cleared.
  await pause(100)
  expect([missed.mock.calls.length, screen.getCurrentResult().data]).toEqual([asked, 115])
  close()
  leave()
})

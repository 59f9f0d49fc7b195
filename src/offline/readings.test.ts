/*
 * Checks what the device keeps of the query cache, with a real QueryClient and a mocked store. The
 * first test covers the JSON with its private columns blanked, the others which cache events lead
 * to a call of keepReading. The mocks are shared, so their calls add up from test to test unless
 * cleared.
 */
import { onlineManager, QueryClient } from '@tanstack/react-query'
import { expect, it, vi } from 'vitest'

const OfflineStore = { forgetOthers: vi.fn(), keepReading: vi.fn(), getReading: vi.fn() }
vi.mock('./store.ts', () => ({ OfflineStore }))
vi.stubGlobal('window', globalThis)
/**
 * Imported only here, since loading it runs the mock's factory, which needs OfflineStore to exist
 * already.
 */
const { keepReadings, toKeptData } = await import('./readings.ts')

it.each([
  [
    [{ chips: 500, player: { name: 'Анна', phone: '+7 900 000-00-00' } }],
    [{ chips: 500, player: { name: 'Анна', phone: null } }],
  ],
  [
    { name: 'Полночь', telegram_bot_token: 'a:b' },
    { name: 'Полночь', telegram_bot_token: null },
  ],
  [undefined, null],
])('keeps on the device what others may see there', (data, kept) => {
  // For undefined toKeptData gives null, and the text 'null' stands in so that JSON.parse has
  // something to read.
  expect(JSON.parse(toKeptData(data) ?? 'null')).toEqual(kept)
})

it('keeps no copy of what is true for a moment only', async () => {
  const queries = new QueryClient()
  const stop = keepReadings(queries, 'an account')
  const queryFn = () => true
  // Fetched first, so that a copy of it would have been asked for before that of the club.
  await queries.fetchQuery({ queryKey: ['answers'], queryFn, meta: { isMomentary: true } })
  await queries.fetchQuery({ queryKey: ['club'], queryFn })
  await expect.poll(() => OfflineStore.keepReading).toHaveBeenCalled()
  expect(OfflineStore.keepReading.mock.calls.map(([{ query }]) => query)).toEqual(['["club"]'])
  stop()
})

it('keeps what was read for one address and put in place for another, but no copy of a copy', async () => {
  const queries = new QueryClient()
  OfflineStore.keepReading.mockClear()
  // The data is JSON text, hence the quotes within the quotes.
  OfflineStore.getReading.mockResolvedValue({ read_at: 5, data: '"as it was"' })
  const stop = keepReadings(queries, 'an account')
  // Offline the fetch is paused, and the kept copy is looked up without the 3000 ms of patience.
  // The prefetch isn't awaited, as it can't finish.
  onlineManager.setOnline(false)
  queries.prefetchQuery({ queryKey: ['away'], queryFn: () => '' })
  await expect.poll(() => queries.getQueryData(['away'])).toBe('as it was')
  queries.setQueryData(['club', 'by its address'], 'Полночь')
  await expect.poll(() => OfflineStore.keepReading).toHaveBeenCalled()
  // Giving back 'away' is a success event too, but its time, 5, equals that of the device's copy,
  // so it isn't kept again.
  expect(OfflineStore.keepReading.mock.calls.map(([{ query }]) => query)).toEqual([
    '["club","by its address"]',
  ])
  stop()
})

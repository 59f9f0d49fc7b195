import { useQuery } from '@tanstack/react-query'
import { unwrap } from '../writing/write.ts'
import { backendClient } from './backend-client.ts'
import { isOnline } from './connection.ts'
import { measureOffset, type TimeSample, tripOf } from './time-offset.ts'

const MEASURE_EVERY_MS = 5 * 60_000
const RETRY_MS = 10_000
const TIME_LIMIT_MS = 5000
const MOST_SAMPLES = 4
const QUICK_MS = 100

const STORED_OFFSET = 'backend_time_offset'

/** Known from last time to a page that opens without a connection. Servers have no storage, and some browsers refuse it. */
function readOffset(): number {
  try {
    return Number(localStorage.getItem(STORED_OFFSET)) || 0
  } catch {
    return 0
  }
}
let offset = readOffset()

/** The backend's time in milliseconds, as far as this device knows it. What several devices see counts by it. */
export const backendNow = () => Date.now() + offset

async function ask(): Promise<TimeSample> {
  const askedAt = Date.now()
  const backendTime = await unwrap(
    backendClient.rpc('get_backend_time').abortSignal(AbortSignal.timeout(TIME_LIMIT_MS)),
  )
  return { askedAt, answeredAt: Date.now(), backendTime }
}

const isQuick = (sample: TimeSample) => tripOf(sample) >= 0 && tripOf(sample) < QUICK_MS

async function measure(): Promise<number> {
  const samples: TimeSample[] = []
  async function sample() {
    samples.push(await ask())
    offset = measureOffset(samples) ?? offset
    localStorage.setItem(STORED_OFFSET, String(offset))
  }
  async function improve() {
    while (samples.length < MOST_SAMPLES && !samples.some(isQuick)) await sample()
  }
  await sample()
  // The screen needn't wait for the last fraction of a second.
  improve().catch(() => {})
  return offset
}

/**
 * Keeps `backendNow` right while a screen needs it, however many ask. True once the backend was asked for its
 * time, or can't be; without an answer what was measured last counts, or the device's own clock.
 */
export function useBackendTime(): boolean {
  const { isFetched } = useQuery({
    queryKey: ['backend-time'],
    queryFn: measure,
    networkMode: 'always',
    retry: false,
    refetchInterval: ({ state }) => (state.status === 'error' ? RETRY_MS : MEASURE_EVERY_MS),
    refetchIntervalInBackground: true,
    refetchOnWindowFocus: 'always',
    refetchOnReconnect: 'always',
  })
  return isFetched || !isOnline()
}

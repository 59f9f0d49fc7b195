import { useQuery } from '@tanstack/react-query'
import { useSyncExternalStore } from 'react'
import { pause } from '../pause.ts'
import { isOnline, look } from './connection.ts'
import { knownTime } from './known-time.ts'

const MEASURE_EVERY_MS = 5 * 60_000
const MOST_SAMPLES = 4
const EXACT_MS = 50

/** Nobody's tap waits for longer. */
const PATIENCE_MS = 3000

let settling: Promise<void> | undefined

async function askUntilSure() {
  // A question that was under way may have slept along.
  for (let tries = 0; tries < 2 && knownTime.isInDoubt(); tries++) await look()
}

async function settle() {
  await Promise.race([askUntilSure(), pause(PATIENCE_MS)])
  if (knownTime.isInDoubt()) knownTime.takeForSleep()
}

/**
 * After the device has slept or its clock was set nobody knows the time until the backend was asked. To be awaited, while
 * it is in doubt, before anything is written that goes by it.
 */
export function settleTime(): Promise<void> {
  settling ??= settle().finally(() => {
    settling = undefined
  })
  return settling
}

export const isTimeInDoubt = knownTime.isInDoubt

/**
 * The backend's time in milliseconds, as far as this device knows it. It passes by a clock that nobody can set, and all
 * that is shown, compared or written goes by it.
 */
export function backendNow(): number {
  if (isTimeInDoubt()) settleTime()
  return knownTime.now()
}

export const backendTimeKey = ['backend-time']

export async function measureTime() {
  await look()
  const improve = async () => {
    for (let tries = 1; tries < MOST_SAMPLES && !knownTime.isExactTo(EXACT_MS); tries++) await look()
  }
  // The screen needn't wait for the last fraction of a second.
  improve()
  return true
}

/**
 * Keeps `backendNow` exact while a screen counts seconds, however many ask. Zero until the backend was asked for its time,
 * or can't be; another number when what counted as the time proves wrong, and what was reckoned from it has to begin anew.
 */
export function useBackendTime(): number {
  const { isFetched } = useQuery({
    queryKey: backendTimeKey,
    queryFn: measureTime,
    networkMode: 'always',
    retry: false,
    staleTime: MEASURE_EVERY_MS,
    refetchInterval: MEASURE_EVERY_MS,
    refetchIntervalInBackground: true,
    refetchOnWindowFocus: 'always',
    refetchOnReconnect: 'always',
  })
  const corrections = useSyncExternalStore(knownTime.watch, knownTime.corrections)
  return isFetched || !isOnline() ? corrections + 1 : 0
}

import { backendClient } from '@/core/backend/backend-client.ts'
import { answerTime, isOnline } from '@/core/backend/connection.ts'
import { createLogger } from '@/core/logger.ts'
import { pause } from '@/core/pause.ts'
import { randomId } from '@/core/random-id.ts'
import { getDeviceQueue, onItsWay } from '@/core/writing/device-queue.ts'
import { failureText, isRefusal, unwrap } from '@/core/writing/write.ts'
import { type ClockLevel, type ClockRow, identifyingColumns } from '../clock.ts'
import type { ClockAnswer, ClockWrite } from './clock-state.ts'

const log = createLogger('Clock')

const CLOCK_COLUMNS =
  'status, current_level, current_small_blind, current_big_blind, timer_duration, timer_remaining, level_started_at, level_left, updated_at'
const LEVEL_COLUMNS = 'level, small_blind, big_blind, ante, duration, is_break'

/** The clock waits for an answer, and goes on without one. */
const limit = () => AbortSignal.timeout(Math.max(5000, 4 * answerTime()))

/**
 * A change is sent again until it has its answer: what got lost on the way parts no device from the hall. Without a connection nobody
 * waits so long.
 */
const changeLimit = () => AbortSignal.timeout(Math.max(12_000, 8 * answerTime()))

const orNull = <T>(answer: Promise<T>) =>
  answer.catch((error) => {
    log.warn('not read:', error)
    return null
  })

/** Null where there is no such tournament. */
const askClock = (tournamentId: string): Promise<ClockRow | null> =>
  unwrap(
    backendClient
      .from('tournaments')
      .select(CLOCK_COLUMNS)
      .eq('id', tournamentId)
      .abortSignal(limit())
      .maybeSingle(),
  )

export const readClock = (tournamentId: string) => orNull(askClock(tournamentId))

const RETRY_MS = 1000

/** For whoever goes by the record: asks until he has an answer, nobody can be asked, or it isn't wanted any more. */
export async function readClockForSure(tournamentId: string, isWanted: () => boolean) {
  for (;;) {
    try {
      return await askClock(tournamentId)
    } catch (error) {
      log.warn('not read:', error)
      if (isRefusal(error) || !isOnline() || !isWanted()) return null
    }
    await pause(RETRY_MS)
  }
}

export const readClockLevels = (tournamentId: string): Promise<ClockLevel[] | null> =>
  orNull(
    unwrap(
      backendClient
        .from('blind_levels')
        .select(LEVEL_COLUMNS)
        .eq('tournament_id', tournamentId)
        .order('level')
        .abortSignal(limit()),
    ),
  )

const HAS_CHANGED = 'PT409'

/** What the procedure `store_clock` takes, sent now or kept on the device until there is a connection. */
const toClockChange = (tournamentId: string, { fields, seen }: Pick<ClockWrite, 'fields' | 'seen'>) => ({
  p_tournament_id: tournamentId,
  p_seen: identifyingColumns(seen),
  p_change: fields,
})

/**
 * Stores a change of the clock if the row still holds the one on which it was made. With the `key` of an earlier try it
 * is made only once.
 */
export async function storeClock(
  tournamentId: string,
  write: Pick<ClockWrite, 'fields' | 'seen'>,
  key?: string,
): Promise<ClockAnswer> {
  try {
    const change = backendClient.rpc('store_clock', { ...toClockChange(tournamentId, write), p_key: key })
    const row = await unwrap(change.select(CLOCK_COLUMNS).abortSignal(changeLimit()).single())
    return { outcome: 'done', row }
  } catch (error) {
    log.warn('not written:', error)
    const isOutdated = (error as { code?: string } | null)?.code === HAS_CHANGED
    const stored = isOutdated && (await readClock(tournamentId))
    if (stored) return { outcome: 'outdated', row: stored }
    if (!isRefusal(error) || isOutdated) return { outcome: 'failed' }
    return { outcome: 'refused', reason: failureText(error) }
  }
}

/**
 * Stores a change at once, or lets it wait on this device until the connection is back. What a person has tapped outlives the page:
 * without an answer the next one sends it.
 */
export async function storeClockNowOrLater(tournamentId: string, change: ClockWrite): Promise<ClockAnswer> {
  const queue = getDeviceQueue()
  const id = randomId()
  const waiting = {
    id,
    tournament_id: tournamentId,
    action: 'store_clock',
    payload: toClockChange(tournamentId, change),
    title: change.title,
    isAutomatic: !change.isByHand,
  }
  if (change.isByHand) onItsWay.set(id, waiting)
  try {
    if (isOnline() && !queue?.count()) {
      const answer = await storeClock(tournamentId, change, id)
      if (answer.outcome !== 'failed') return answer
    }
    if (!queue) return { outcome: 'failed' }
    await queue.keep(waiting)
    return { outcome: 'queued' }
  } catch (error) {
    log.warn('not kept:', error)
    return { outcome: 'failed' }
  } finally {
    onItsWay.delete(id)
  }
}

/** For those who read the record without counting; a missed one is made up for by the next. */
export async function persistTimerRemaining(tournamentId: string, seconds: number) {
  const { error } = await backendClient
    .rpc('update_timer_only_safe', { p_tournament_id: tournamentId, p_timer_remaining: seconds })
    .abortSignal(limit())
  if (error) log.debug('time left not saved:', error)
}

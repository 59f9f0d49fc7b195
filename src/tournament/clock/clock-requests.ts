import { backendClient } from '@/core/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { timeoutSignal } from '@/core/rest.ts'
import { isRefusal, unwrap } from '@/core/write.ts'
import { type BlindLevel, type ClockRow, identifyingColumns, isSameClock } from './clock.ts'
import type { ClockAnswer, ClockWrite } from './clock-state.ts'

const log = createLogger('Clock')

const CLOCK_COLUMNS =
  'status, current_level, current_small_blind, current_big_blind, timer_duration, timer_remaining, level_started_at, updated_at'
const LEVEL_COLUMNS = 'level, small_blind, big_blind, ante, duration, is_break'

/** The clock waits for an answer, and goes on without one. */
const limit = () => timeoutSignal(5000)

const orNull = <T>(answer: Promise<T>) =>
  answer.catch((error) => {
    log.warn('not read:', error)
    return null
  })

const clockRow = (tournamentId: string): Promise<ClockRow> =>
  unwrap(
    backendClient
      .from('tournaments')
      .select(CLOCK_COLUMNS)
      .eq('id', tournamentId)
      .abortSignal(limit())
      .single(),
  )

export const readClock = (tournamentId: string) => orNull(clockRow(tournamentId))

export const readClockLevels = (tournamentId: string): Promise<BlindLevel[] | null> =>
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

/**
 * Stores a change of the clock if the row still holds the one on which it was made. Whoever keeps changes
 * for later sends them through here too: what others have stored meanwhile stays.
 */
export async function storeClock(
  tournamentId: string,
  { fields, seen }: Pick<ClockWrite, 'fields' | 'seen'>,
): Promise<ClockAnswer> {
  try {
    let update = backendClient.from('tournaments').update(fields).eq('id', tournamentId)
    for (const [column, value] of Object.entries(identifyingColumns(seen))) {
      update = value === null ? update.is(column, null) : update.eq(column, value)
    }
    const [row] = await unwrap(update.select(CLOCK_COLUMNS).abortSignal(limit()))
    if (row) return { outcome: 'done', row }
    // The backend does not say why it has changed nothing.
    const stored = await clockRow(tournamentId)
    return isSameClock(stored, seen) ? { outcome: 'refused' } : { outcome: 'outdated', row: stored }
  } catch (error) {
    log.warn('not written:', error)
    return { outcome: isRefusal(error) ? 'refused' : 'failed' }
  }
}

/** For those who read the record without counting; a missed one is made up for by the next. */
export async function persistTimerRemaining(tournamentId: string, seconds: number) {
  const { error } = await backendClient
    .rpc('update_timer_only_safe', { p_tournament_id: tournamentId, p_timer_remaining: seconds })
    .abortSignal(limit())
  if (error) log.debug('time left not saved:', error)
}

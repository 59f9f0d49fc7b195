import { backendClient } from '@/core/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { timeoutSignal } from '@/core/rest.ts'
import { changedRows, isRefusal, unwrap } from '@/core/write.ts'
import type { BlindLevel } from './clock.ts'
import type { ClockEvent } from './engine.ts'
import type { ClockWrite, TournamentClock } from './turn.ts'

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

export const readClock = (tournamentId: string): Promise<TournamentClock | null> =>
  orNull(
    unwrap(
      backendClient
        .from('tournaments')
        .select(CLOCK_COLUMNS)
        .eq('id', tournamentId)
        .abortSignal(limit())
        .single(),
    ),
  )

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

export async function writeClock(
  tournamentId: string,
  write: ClockWrite,
): Promise<ClockEvent & { type: 'written' }> {
  try {
    const [row] = await changedRows(
      backendClient
        .from('tournaments')
        .update(write.fields)
        .eq('id', tournamentId)
        .select(CLOCK_COLUMNS)
        .abortSignal(limit()),
    )
    return { type: 'written', write, outcome: 'done', row }
  } catch (error) {
    log.warn('not written:', error)
    return { type: 'written', write, outcome: isRefusal(error) ? 'refused' : 'failed' }
  }
}

/** For those who read the record without counting; a missed one is made up for by the next. */
export async function persistTimerRemaining(tournamentId: string, seconds: number) {
  const { error } = await backendClient
    .rpc('update_timer_only_safe', { p_tournament_id: tournamentId, p_timer_remaining: seconds })
    .abortSignal(limit())
  if (error) log.debug('time left not saved:', error)
}

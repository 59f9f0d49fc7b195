import { backendClient } from '@/core/backend-client.ts'
import { timeoutSignal } from '@/core/rest.ts'
import { readClock } from '../clock-requests.ts'
import type { LevelAdvance } from '../external-clock.ts'

/**
 * Moves the record to the next level if it still says what this screen saw, and gives it as it is stored
 * afterwards. Most screens in a hall are signed in as nobody and are refused: for them nothing is wrong.
 */
export async function offerLevel(tournamentId: string, { fields, expected }: LevelAdvance) {
  let update = backendClient.from('tournaments').update(fields).eq('id', tournamentId)
  for (const [column, value] of Object.entries(expected)) {
    update = value === null ? update.is(column, null) : update.eq(column, value)
  }
  await update.abortSignal(timeoutSignal(5000))
  return readClock(tournamentId)
}

import { invokeEdgeFunctionWithRetry } from '@/core/backend/functions.ts'
import { Refused } from '@/core/writing/write.ts'

interface Posted {
  success: boolean
  /** Why not, in words. */
  error?: string
  registered_count?: number
}

/** Longer than the backend itself waits for Telegram. */
const LONGEST_WAIT_MS = 90_000

/** Has something of a tournament posted in its club's channel: once, however long Telegram takes to answer. */
export async function postInTelegram(
  what: 'post-tournament-results' | 'post-tournament-registrations',
  tournamentId: string,
): Promise<Posted> {
  const body = { tournament_id: tournamentId }
  const { data, error } = await invokeEdgeFunctionWithRetry<Posted>(what, body, 0, 0, LONGEST_WAIT_MS)
  if (data?.error) throw new Refused(data.error)
  if (error || !data) throw error
  return data
}

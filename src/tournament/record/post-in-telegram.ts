import { callFunction } from '@/core/backend/call-function.ts'

interface Posted {
  registered_count?: number
}

/** Longer than the backend itself waits for Telegram. */
const LONGEST_WAIT_MS = 90_000

/** Has something of a tournament posted in its club's channel: once, however long Telegram takes to answer. */
export const postInTelegram = (
  what: 'post-tournament-results' | 'post-tournament-registrations',
  tournamentId: string,
) => callFunction<Posted>(what, { tournament_id: tournamentId }, { limitMs: LONGEST_WAIT_MS })

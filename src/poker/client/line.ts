import { readSession, renewRefused } from '@/core/backend/account.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { GAME_SERVER_URL } from '@/core/site/settings.ts'
import type { Clock } from './connection.ts'

export const clock: Clock = {
  now: backendNow,
  after(ms, work) {
    const timer = setTimeout(work, ms)
    return () => clearTimeout(timer)
  },
}

/** Where the game server is reached about one table, in the name of one player or as somebody who watches. */
export const addressOf = (tableId: string, playerId: string | null) => {
  const server = GAME_SERVER_URL || `${location.origin.replace(/^http/, 'ws')}/ws/poker`
  return `${server}?tableId=${tableId}${playerId ? `&playerId=${playerId}` : ''}`
}

/** The account's token. The server checks which players the account may play as. */
export async function readToken(isExpired = false): Promise<string | null> {
  const session = await readSession()
  const accepted = session && isExpired ? await renewRefused(session) : session
  return accepted?.access_token ?? null
}

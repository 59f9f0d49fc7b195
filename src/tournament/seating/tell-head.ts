import type { Tables } from '@/core/backend/database.types.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import type { Entry } from './queries.ts'
import { upsetsBalance } from './seats/balancing.ts'
import { DEFAULT_PLAYERS_PER_TABLE } from './seats/seats.ts'

type Tournament = Pick<Tables<'tournaments'>, 'id' | 'name' | 'clan_id' | 'players_per_table'>

/**
 * Tells the head of the club who is out, and that the tables have to be evened out when they need it from now on.
 * `entries` are those with which he was still in play. Nobody waits for this.
 */
export function tellHead(
  { id: tournamentId, name: tournamentName, clan_id: clubId, players_per_table }: Tournament,
  entries: Entry[],
  gone: Entry,
) {
  if (!clubId) return
  const about = { tournamentId, tournamentName }
  sendAdminPush({ clubId }, { event: 'player_eliminated', playerName: gone.player?.name, ...about })
  if (upsetsBalance(entries, gone.id, players_per_table ?? DEFAULT_PLAYERS_PER_TABLE))
    sendAdminPush({ clubId }, { event: 'table_balance_needed', ...about })
}

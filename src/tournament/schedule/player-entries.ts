import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { comparePlay } from '../record/play-order.ts'
import { OPEN_STATUSES } from '../record/statuses.ts'

async function readEntries(playerId: string) {
  const entries = await unwrap(
    backendClient
      .from('tournament_registrations')
      .select(
        `id, tournament_id, player_id, status, seat_number, final_position, is_own, ticket_id, earlier_terms, created_at,
         ticket:tournament_tickets(expires_at),
         tournament:tournaments!inner(id, name, status, start_time, clan_id, is_published, tournament_format,
           max_players, participation_fee, buy_in, starting_chips, players_per_table, current_level, reentry_end_level,
           club:clans(name))`,
      )
      .eq('player_id', playerId)
      .in('status', ['registered', 'confirmed', 'playing', 'active', 'eliminated'])
      .not('tournament.is_archived', 'is', true)
      .is('tournament.is_forgotten', false)
      .in('tournament.status', OPEN_STATUSES),
  )
  return entries.sort((one, other) => comparePlay(one.tournament, other.tournament))
}

/** A player's entry in a tournament that is ahead or being played; whoever is out looks for his place there until it ends. */
export type PlayerEntry = Awaited<ReturnType<typeof readEntries>>[number]

export const playerEntriesKey = (playerId: string) => ['player-entries', playerId]

/** Where a player has entered. A running clock changes nothing here. */
export function usePlayerEntries(playerId: string) {
  const queryKey = playerEntriesKey(playerId)
  const known = useQueryClient().getQueryData<PlayerEntry[]>(queryKey) ?? []
  return useLiveQuery({
    queryKey,
    queryFn: () => readEntries(playerId),
    enabled: Boolean(playerId),
    follows: [
      `player:${playerId}:entries`,
      ...known.map(({ tournament_id }) => `tournament:${tournament_id}:record` as const),
      // His place moves when somebody is brought back, of which the tournament alone is told.
      ...known
        .filter(({ status }) => status === 'eliminated')
        .map(({ tournament_id }) => `tournament:${tournament_id}:entries` as const),
    ],
  })
}

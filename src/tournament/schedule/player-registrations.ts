/*
 * Reads the tournaments a player has entered and keeps the list current through a live query. The
 * hook looks first at what is cached under the player's key, because those rows tell which
 * tournament records it has to follow besides the player's own entries. The row type is derived
 * from the read, so a change to the selected columns reaches the users of that type.
 */
import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { openEntries } from '../record/entry-windows.ts'
import { comparePlay } from '../record/play-order.ts'

async function readRegistrations(playerId: string) {
  // The inner join makes the conditions on the tournament drop the registration itself, not just
  // its nested part. An is_archived of null counts as not archived.
  const registrations = await unwrap(
    backendClient
      .from('tournament_registrations')
      .select(
        `id, tournament_id, player_id, status, seat_number, is_own, ticket_id, created_at,
         tournament:tournaments!inner(id, name, status, start_time, clan_id, is_published, tournament_format,
           max_players, participation_fee, buy_in, starting_chips, players_per_table, current_level, reentry_end_level)`,
      )
      .eq('player_id', playerId)
      .in('status', ['registered', 'confirmed', 'playing', 'active', 'eliminated'])
      .not('tournament.is_archived', 'is', true)
      .is('tournament.is_forgotten', false)
      .in('tournament.status', ['scheduled', 'registration', 'running', 'paused']),
  )
  // Who is out has his way back as long as the tournament sells re-entries.
  const open = registrations.filter(
    ({ status, tournament }) => status !== 'eliminated' || openEntries(tournament, 'player').reentry,
  )
  const compare = comparePlay()
  // Sorting in place is harmless here: filter has already made a new array.
  return open.sort((one, other) => compare(one.tournament, other.tournament))
}

/** A player's entry in a tournament that is ahead or being played. */
export type PlayerRegistration = Awaited<ReturnType<typeof readRegistrations>>[number]

export const playerRegistrationsKey = (playerId: string) => ['player-registrations', playerId]

/** Where a player has entered. A running clock changes nothing here. */
export function usePlayerRegistrations(playerId: string) {
  const queryKey = playerRegistrationsKey(playerId)
  // This reads the cache without subscribing to it. With nothing cached only the player's entries
  // are followed; with two cached rows, two tournament records are followed as well.
  const known = useQueryClient().getQueryData<PlayerRegistration[]>(queryKey) ?? []
  // An empty playerId keeps the query disabled, so a caller may pass '' until the player is known.
  return useLiveQuery({
    queryKey,
    queryFn: () => readRegistrations(playerId),
    enabled: Boolean(playerId),
    follows: [
      `player:${playerId}:entries`,
      ...known.map(({ tournament_id }) => `tournament:${tournament_id}:record` as const),
    ],
  })
}

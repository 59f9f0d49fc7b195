/*
 * Reads a player's tickets and keeps them live under a key that useTicketSpending also reloads, so
 * the two must stay the same for a spent entry to show up.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

const readTickets = (playerId: string) =>
  unwrap(
    backendClient
      .from('tournament_tickets')
      .select(
        'id, status, entry_count, finish_position, issued_at, expires_at, used_at, won_from_tournament_id, source:online_poker_tournaments(name)',
      )
      .eq('player_id', playerId)
      .order('issued_at', { ascending: false }),
  )

/**
 * Derived from the select above: a column added or dropped there changes this type and whatever
 * uses it.
 */
export type TournamentTicket = Awaited<ReturnType<typeof readTickets>>[number]

/** What a player has won for live tournaments, the newest first. */
export const useTournamentTickets = (playerId: string) =>
  useLiveQuery({
    enabled: Boolean(playerId),
    queryKey: ['player', playerId, 'tickets'],
    queryFn: () => readTickets(playerId),
    follows: `own:${playerId}:tickets`,
  })

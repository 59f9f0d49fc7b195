/*
 * Reads the tournaments in play and the open tables of one of them, and wraps both reads in live
 * queries. The exported types are derived from what the reading functions return, so a changed
 * select changes the types as well. The two live columns of a hand are the exception: their types
 * are asserted by casts and must be kept in step by hand.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { WatchedSeat, WatchedTable } from '../../protocol.ts'
import { isInPlay, LISTED_STATUSES } from '../../tournaments/online-entry.ts'
import { withEntryCount } from '../../tournaments/queries.ts'
import { GATHER_MS } from '../queries.ts'

async function readTournaments() {
  // The filter on entries.status narrows only the embedded count, so a tournament with nobody left
  // playing still comes back. Ordering by id settles equal creation times.
  const tournaments = await unwrap(
    backendClient
      .from('online_poker_tournaments')
      .select('id, name, status, entries:online_poker_tournament_participants(count)')
      .eq('entries.status', 'playing')
      .in('status', LISTED_STATUSES.filter(isInPlay))
      .order('created_at', { ascending: false })
      .order('id'),
  )
  return tournaments.map(withEntryCount)
}

export type TournamentInPlay = Awaited<ReturnType<typeof readTournaments>>[number]

/** The newest first, with how many are still in. */
export const useTournamentsInPlay = () =>
  useLiveQuery({
    queryKey: ['online tournaments', 'in play'],
    queryFn: readTournaments,
    follows: 'online:all',
    gatherMs: GATHER_MS,
  })

async function readPlay(tournamentId: string) {
  // Order and limit act on the embedded hands: each table brings its newest hand that isn't void,
  // or none at all.
  const tables = await unwrap(
    backendClient
      .from('poker_tables')
      .select(
        `id, name, status, seats:poker_table_players(stack:shown_stack),
         hands:poker_hands(id, hand_number, created_at, completed_at, pot, live_seats, live_table)`,
      )
      .eq('tournament_id', tournamentId)
      .is('closed_at', null)
      .eq('hands.is_void', false)
      .order('created_at', { referencedTable: 'hands', ascending: false })
      .limit(1, { referencedTable: 'hands' }),
  )
  // hand is undefined for a table that has none. Seats with a stack of 0 or null don't count as
  // remaining, and numeric sorting puts a table 2 before a table 10.
  return tables
    .map(({ hands: [hand], seats, ...table }) => ({
      ...table,
      playersRemaining: seats.filter(({ stack }) => stack).length,
      hand: hand && {
        ...hand,
        live_seats: hand.live_seats as WatchedSeat[] | null,
        live_table: hand.live_table as WatchedTable | null,
      },
    }))
    .sort((one, other) => one.name.localeCompare(other.name, 'ru', { numeric: true }))
}

/** A table of a tournament with its last hand. */
export type PlayedTable = Awaited<ReturnType<typeof readPlay>>[number]

/** The tables of a tournament. The game server notes their hands only while its health is asked for. */
export const useTournamentPlay = (tournamentId: string) =>
  useLiveQuery({
    queryKey: ['online tournament', tournamentId, 'play'],
    enabled: Boolean(tournamentId),
    queryFn: () => readPlay(tournamentId),
    follows: [
      `online:${tournamentId}:play`,
      `online:${tournamentId}:entries`,
      `online:${tournamentId}:record`,
    ],
  })

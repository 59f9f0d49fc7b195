import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { LISTED_STATUSES, type OwnStatus } from './online-entry.ts'

/** A tournament that was read with the number of its entries beside it, as `entries(count)`. */
export const withEntryCount = <T extends { entries: { count: number }[] }>({
  entries,
  ...tournament
}: T) => ({
  ...tournament,
  entry_count: entries[0]?.count ?? 0,
})

async function readTournaments() {
  const tournaments = await unwrap(
    backendClient
      .from('online_poker_tournaments')
      .select('*, is_tried_out, latest_start, entries:online_poker_tournament_participants(count)')
      .neq('entries.status', 'cancelled')
      .in('status', LISTED_STATUSES)
      .order('registration_start')
      .order('scheduled_start_at')
      .order('id'),
  )
  return tournaments.map(withEntryCount)
}

/** A tournament as lobbies list it, with the number of its entries. */
export type ListedTournament = Awaited<ReturnType<typeof readTournaments>>[number]

export const TOURNAMENTS_KEY = ['online tournaments']

/** Those that are open or in play, the earliest first. */
export const useOnlineTournaments = () =>
  useLiveQuery({
    queryKey: TOURNAMENTS_KEY,
    queryFn: readTournaments,
    follows: 'online:all',
    gatherMs: 1000,
  })

const readTournament = (id: string) =>
  unwrap(
    backendClient
      .from('online_poker_tournaments')
      .select(
        `*, is_tried_out, latest_start,
         levels:online_poker_tournament_levels(level, small_blind, big_blind, ante, duration, is_break),
         payouts:online_poker_tournament_payouts(position, percentage, amount, player_id)`,
      )
      .eq('id', id)
      .order('level', { referencedTable: 'levels' })
      .order('position', { referencedTable: 'payouts' })
      .maybeSingle(),
  )

export type OnlineTournament = NonNullable<Awaited<ReturnType<typeof readTournament>>>

/** One tournament with its levels and payouts; null when it was deleted. */
export const useOnlineTournament = (id: string, isLive = true) =>
  useLiveQuery<OnlineTournament | null>({
    queryKey: ['online tournament', id],
    enabled: Boolean(id),
    queryFn: () => readTournament(id),
    follows: isLive ? `online:${id}:record` : [],
  })

const selectEntries = (tournamentId: string) =>
  backendClient
    .from('online_poker_tournament_participants')
    .select(
      `id, tournament_id, player_id, status, chips, table_id, seat_number, rebuys_count, addons_count, knockouts_count,
       bounty_value, bounty_collected, eliminated_by, finish_position, prize_amount, registered_at,
       table:poker_tables(name), player:players!player_id(name, avatar_url)`,
    )
    .eq('tournament_id', tournamentId)
    .neq('status', 'cancelled')
    .order('registered_at')
    .order('id')

const readEntries = (tournamentId: string) => readAllRows(() => selectEntries(tournamentId))

export type OnlineEntry = Awaited<ReturnType<typeof readEntries>>[number]

/** Each hand moves the chips of a table: hundreds of phones read now and then, not for each. */
const HANDS_GATHER_MS = 2000

/** Who has entered, in the order of entering. */
export const useOnlineEntries = (tournamentId: string, isLive = true) =>
  useLiveQuery({
    queryKey: ['online tournament', tournamentId, 'entries'],
    enabled: Boolean(tournamentId),
    queryFn: () => readEntries(tournamentId),
    readRows: (ids) => unwrap(selectEntries(tournamentId).in('id', ids)),
    follows: isLive ? `online:${tournamentId}:entries` : [],
    gatherMs: HANDS_GATHER_MS,
  })

const LATEST_ENTRIES = 50

const readOwnEntries = (playerId: string) =>
  unwrap(
    backendClient
      .from('online_poker_tournament_participants')
      .select(
        `tournament_id, status, table_id, seat_number, rebuys_count, knockouts_count, bounty_value,
         bounty_collected, eliminated_by, finish_position, prize_amount, rebuy_until, busted_in, eliminated_at,
         called_back_at, is_there,
         table:poker_tables(name), hunter:players!eliminated_by(name),
         tournament:online_poker_tournaments!inner(name, status, is_ending, buy_in)`,
      )
      .eq('player_id', playerId)
      .neq('status', 'cancelled')
      .order('registered_at', { ascending: false })
      .limit(LATEST_ENTRIES),
  )

export const ownEntriesKey = (playerId: string) => ['player', playerId, 'online entries']

export type OwnOnlineEntry = Awaited<ReturnType<typeof readOwnEntries>>[number]

/** A player's entries, the latest first, without the chips, which each hand moves. */
export const useOwnOnlineEntries = (playerId: string) =>
  useLiveQuery({
    queryKey: ownEntriesKey(playerId),
    enabled: Boolean(playerId),
    queryFn: () => readOwnEntries(playerId),
    follows: `player:${playerId}:online`,
  })

const readCancellations = (playerId: string) =>
  unwrap(
    backendClient
      .from('online_cancellations')
      .select('id, name, buy_in, reason')
      .eq('player_id', playerId)
      .order('deleted_at')
      .limit(1),
  )

export type OnlineCancellation = Awaited<ReturnType<typeof readCancellations>>[number]

/** An entry of his that others have taken back. One after the other: together they would cover a phone. */
export const useOnlineCancellations = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player', playerId, 'online cancellations'],
    queryFn: () => readCancellations(playerId),
    follows: `player:${playerId}:online`,
  })

/** Whoever has lost everything and doesn't come back is out, though others may still keep him waiting for his place. */
export function findOwnStatus(entries: OwnOnlineEntry[] | undefined, tournamentId: string) {
  const entry = entries?.find(({ tournament_id }) => tournament_id === tournamentId)
  return (entry?.busted_in && !entry.rebuy_until ? 'eliminated' : (entry?.status ?? null)) as OwnStatus
}

export const readSeat = (tournamentId: string, playerId: string) =>
  unwrap(
    backendClient.rpc('get_player_tournament_table', {
      p_tournament_id: tournamentId,
      p_player_id: playerId,
    }),
  )

/** Where a player sits in a tournament, and with how much; hands move it. */
export const useTournamentSeat = (tournamentId: string, playerId: string) =>
  useLiveQuery({
    queryKey: ['player', playerId, 'seat in', tournamentId],
    queryFn: () => readSeat(tournamentId, playerId),
    follows: `online:${tournamentId}:entries`,
    gatherMs: HANDS_GATHER_MS,
  })

/** Any table of a tournament where somebody sits; null where there is none. */
export const readTableToWatch = (tournamentId: string): Promise<{ id: string; name: string } | null> =>
  unwrap(
    backendClient
      .from('poker_tables')
      .select('id, name, poker_table_players!inner(id)')
      .eq('tournament_id', tournamentId)
      .order('created_at')
      .limit(1)
      .maybeSingle(),
  )

/*
 * Reads the tournaments of one club and shapes them for lists. The first read and the later reads
 * of single rows share one select and one mapping, so both put rows of the same shape under the
 * key that holds the club's list.
 */
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type FieldCounts, NO_ENTRIES } from '@/tournament/record/money.ts'

export const clubTournamentsKey = (clubId: string) => ['club-tournaments', clubId]

/** What lists of hundreds show of each. A tournament's whole record comes from `useTournament`. */
const LISTED =
  'id, is_own, name, status, start_time, started_at, finished_at, created_at, is_published, is_archived, is_forgotten, registration_open, tournament_format, participation_fee, buy_in, reentry_fee, rebuy_cost, additional_fee, addon_cost, starting_chips, max_players, players_per_table, current_level, points_per_rouble, background_image_url, counts:tournament_counts(entries, reentries, additional_sets, tickets, entry_money, reentry_money, addon_money, rps_pool)'

/**
 * Tournaments created at the same moment are ordered by id, which keeps the order fixed when rows
 * are read in portions.
 */
const selectTournaments = (clubId: string) =>
  backendClient
    .from('tournaments')
    .select(LISTED)
    .eq('clan_id', clubId)
    .order('created_at', { ascending: false })
    .order('id')

type ListedRow = NonNullable<Awaited<ReturnType<typeof selectTournaments>>['data']>[number]

/**
 * The joined counts come as an array. Its first element replaces it, and a tournament without a
 * counts row gets NO_ENTRIES, so callers can read counts.entries without a check.
 */
const withCounts = ({ counts: [counts], ...tournament }: ListedRow) => ({
  ...tournament,
  counts: (counts ?? NO_ENTRIES) as FieldCounts,
})

async function readTournaments(clubId: string) {
  const rows = await readAllRows(() => selectTournaments(clubId))
  return rows.map(withCounts)
}

export type ClubTournament = Awaited<ReturnType<typeof readTournaments>>[number]

/** All tournaments of a club, the newest first: read once for the whole panel, and kept current. */
export const useClubTournamentList = (clubId: string) =>
  useLiveQuery<ClubTournament[]>({
    queryKey: clubTournamentsKey(clubId),
    queryFn: () => readTournaments(clubId),
    // The club filter stays in force here, so an id that belongs to another club brings no row.
    readRows: async (ids) => (await unwrap(selectTournaments(clubId).in('id', ids))).map(withCounts),
    newRows: 'first',
    follows: `club:${clubId}:tournaments`,
  })

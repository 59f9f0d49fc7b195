import { readAllRows } from '@/core/all-rows.ts'
import { backendClient } from '@/core/backend-client.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'
import { unwrap } from '@/core/write.ts'

export const clubTournamentsKey = (clubId: string) => ['club-tournaments', clubId]

/** What lists of hundreds show of each. A tournament's whole record comes from `useTournament`. */
const LISTED =
  'id, name, status, start_time, started_at, finished_at, created_at, is_published, is_archived, registration_open, tournament_format, participation_fee, buy_in, reentry_fee, rebuy_cost, additional_fee, addon_cost, max_players, players_per_table, current_level, background_image_url'

const selectTournaments = (clubId: string) =>
  backendClient
    .from('tournaments')
    .select(LISTED)
    .eq('clan_id', clubId)
    .order('created_at', { ascending: false })
    .order('id')

const readTournaments = (clubId: string) => readAllRows(() => selectTournaments(clubId))

export type ClubTournament = Awaited<ReturnType<typeof readTournaments>>[number]

/** All tournaments of a club, the newest first: read once for the whole panel, and kept current. */
export const useClubTournamentList = (clubId: string) =>
  useLiveQuery<ClubTournament[]>({
    queryKey: clubTournamentsKey(clubId),
    queryFn: () => readTournaments(clubId),
    readRows: (ids) => unwrap(selectTournaments(clubId).in('id', ids)),
    newRows: 'first',
    follows: `club:${clubId}:tournaments`,
  })

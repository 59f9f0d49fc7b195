import { readAllRows } from '@/core/all-rows.ts'
import { backendClient } from '@/core/backend-client.ts'
import type { Tables } from '@/core/database.types.ts'
import { useLiveQuery } from '@/core/use-live-query.ts'
import { unwrap } from '@/core/write.ts'

export type Tournament = Tables<'tournaments'>

export const clubTournamentsKey = (clubId: string) => ['club-tournaments', clubId]

const selectTournaments = (clubId: string) =>
  backendClient
    .from('tournaments')
    .select('*')
    .eq('clan_id', clubId)
    .order('created_at', { ascending: false })
    .order('id')

/** All tournaments of a club, the newest first: read once for the whole panel, and kept current. */
export const useClubTournamentList = (clubId: string) =>
  useLiveQuery<Tournament[]>({
    queryKey: clubTournamentsKey(clubId),
    queryFn: () => readAllRows(() => selectTournaments(clubId)),
    readRows: (ids) => unwrap(selectTournaments(clubId).in('id', ids)),
    newRows: 'first',
    follows: `club:${clubId}:tournaments`,
  })

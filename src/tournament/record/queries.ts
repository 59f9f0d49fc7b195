import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

export type Tournament = Tables<'tournaments'>

export const readTournament = (id: string) =>
  unwrap(backendClient.from('tournaments').select('*').eq('id', id).maybeSingle())

export const tournamentKey = (id: string | undefined) => ['tournament', id, 'record']

/** One tournament's whole record; null when there is none, or not yet. `pollMs` is for screens that nobody looks after. */
export const useTournament = (id: string | undefined, pollMs?: number) =>
  useLiveQuery<Tournament | null>({
    queryKey: tournamentKey(id),
    queryFn: () => readTournament(id ?? ''),
    enabled: Boolean(id),
    follows: [`tournament:${id}:record`, `tournament:${id}:clock`],
    gatherMs: 50,
    pollMs,
  })

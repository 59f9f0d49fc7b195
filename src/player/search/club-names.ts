import { useMemo } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

const NOBODY: Readonly<Record<string, string>> = {}

/** By which names a club knows those who call themselves otherwise, by player: its staff go on looking for them by these. */
export function useClubNames(clubId: string | null): Readonly<Record<string, string>> {
  const { data } = useLiveQuery({
    queryKey: ['club names', clubId],
    queryFn: async () =>
      (await unwrap(backendClient.rpc('get_club_names', { p_clan_id: String(clubId) }))) as Record<
        string,
        string
      >,
    follows: `club:${clubId}:members`,
    gatherMs: 3000,
    enabled: Boolean(clubId),
  })
  return data ?? NOBODY
}

/** The same for a table, whose rows tell it in `NameApart`. */
export function useNamedInClub<Row extends { id: string }>(clubId: string | undefined, rows?: Row[]) {
  const names = useClubNames(clubId ?? null)
  return useMemo(() => rows?.map((row) => ({ ...row, clubName: names[row.id] })), [rows, names])
}

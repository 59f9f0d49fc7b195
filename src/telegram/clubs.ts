/*
 * Reads the clubs that a player can choose from and shapes them for the list. useClubs first waits
 * for the player's own clubs, because their ids are part of the filter that readClubs sends.
 */
import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useOwnClubs } from '@/core/session/own-clubs.ts'

async function readClubs(ownIds: readonly string[]) {
  // The filter on tournaments narrows what is counted, not which clubs are returned. Ordering by
  // id last settles ties between clubs of equal rating and name.
  const clubs = await readAllRows(() =>
    backendClient
      .from('clans')
      .select(
        `id, name, description, logo_url, emblem_id, primary_color, total_rating,
          clan_members(count), tournaments(count)`,
      )
      .eq('tournaments.is_published', true)
      .or(`is_public.eq.true,id.in.(${ownIds.join()})`)
      .order('total_rating', { ascending: false, nullsFirst: false })
      .order('name')
      .order('id'),
  )
  // Each embedded count arrives as an array with one row: `[{ count: 12 }]` becomes 12, and an
  // empty array 0.
  return clubs.map(({ clan_members: [members], tournaments: [tournaments], ...club }) => ({
    ...club,
    member_count: members?.count ?? 0,
    tournament_count: tournaments?.count ?? 0,
  }))
}

export type ListedClub = Awaited<ReturnType<typeof readClubs>>[number]

/** The clubs that a player may choose from, the best first: those that show themselves to everybody, and his own. */
export function useClubs() {
  const { data: own, isPending } = useOwnClubs()
  // If the own clubs could not be read, this is empty and the public ones remain. The ids are in
  // the query key, so a change in them reads the list anew.
  const ids = (own ?? []).map(({ id }) => id)
  return useQuery({
    queryKey: ['clubs-to-choose', ids],
    queryFn: () => readClubs(ids),
    enabled: !isPending,
  })
}

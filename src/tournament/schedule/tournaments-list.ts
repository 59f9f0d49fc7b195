/*
 * Reads the published tournaments that are ahead or running, flattens each row, and holds the list
 * both in the query cache and in a kept copy. The hook starts from that copy, refreshes it through
 * the live query, and only then narrows the list by site mode, so the cached list itself is the
 * same in each mode.
 */
import { useCallback, useMemo } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { keepCopy } from '@/core/reading/kept-copy.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'

const log = createLogger('Tournaments')

export const TOURNAMENTS_CACHE_TTL_MS = 60_000

const LISTED_COLUMNS = `*,
  club:clans(id, name, logo_url, primary_color, is_public, club_content(content_value)),
  tournament_counts(entries, reentries, additional_sets)` as const

async function readPublished() {
  // The conditions on club_content narrow the nested rows only, so a tournament whose club has no
  // address stays in the list. An is_archived of null passes as not archived.
  const rows = await unwrap(
    backendClient
      .from('tournaments')
      .select(LISTED_COLUMNS)
      .eq('is_published', true)
      .not('is_archived', 'is', true)
      .in('status', ['scheduled', 'registration', 'running'])
      .eq('club.club_content.content_type', 'contact')
      .eq('club.club_content.content_key', 'address')
      .order('start_time'),
  )
  // Counts arrive as an array of which the first row is used; a tournament without one gets zeros.
  const list = rows.map(({ tournament_counts: [counts], club, ...tournament }) => ({
    ...tournament,
    club: club ? withAddress(club) : undefined,
    _count: { tournament_registrations: counts?.entries ?? 0 },
    total_reentries: counts?.reentries ?? 0,
    total_additional_sets: counts?.additional_sets ?? 0,
  }))
  // The writer is declared further down the module, which works because this function runs only
  // after the module has loaded.
  writeTournamentsCache(list)
  return list
}

function withAddress<Club extends { club_content: { content_value: string | null }[] }>(club: Club) {
  // The nested rows are replaced by one address, undefined when there is no row or its value is
  // null.
  const { club_content, ...rest } = club
  return { ...rest, address: club_content[0]?.content_value ?? undefined }
}

export type ListedTournament = Awaited<ReturnType<typeof readPublished>>[number]

const copy = keepCopy<ListedTournament[]>('tournaments_data_cache', {
  maxAgeMs: TOURNAMENTS_CACHE_TTL_MS,
  log,
  title: 'tournaments',
})
export const { read: readTournamentsCache, write: writeTournamentsCache } = copy

/**
 * Every published tournament that is ahead or running, with its club and its numbers: one list for
 * all pages, kept current. The portal shows public clubs only.
 */
export function useTournaments() {
  const { mode } = useSite()
  const query = useLiveQuery({
    queryKey: ['published-tournaments'],
    queryFn: readPublished,
    initialData: () => readTournamentsCache()?.data,
    // Freshness is counted from the copy's own timestamp, so a copy already a minute old is stale
    // at once instead of passing as new.
    initialDataUpdatedAt: () => readTournamentsCache()?.timestamp,
    staleTime: TOURNAMENTS_CACHE_TTL_MS,
    follows: 'tournaments:published',
    gatherMs: 2000,
  })
  const { data, refetch } = query
  // Without a connection the query waits for one, and has not failed yet.
  const isUnread = query.isError || (query.isPending && query.fetchStatus === 'paused')
  // The memo keeps the same array between renders until the data or the mode changes. A tournament
  // without a club is shown in both cases.
  const tournaments = useMemo(
    () => data?.filter(({ club }) => mode === 'platform' || !club || club.is_public) ?? [],
    [data, mode],
  )

  return {
    tournaments,
    loading: query.isLoading,
    error: isUnread ? query.error?.message || 'Нет подключения' : null,
    refetch: useCallback(async () => {
      // The copy goes first, so that a failed refetch doesn't leave the old list to be picked up
      // as initial data.
      copy.forget()
      await refetch()
    }, [refetch]),
  }
}

/*
 * Reads the tournaments a director works with, split into a current list and an archive. The
 * current list is a live query that can re-read single rows by id, while the archive has two plain
 * queries, one for its rows and one for their number. The exported keys let the write actions
 * address these caches.
 */
import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { askAhead } from '@/core/reading/ask-ahead.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Tournament } from '../record/queries.ts'

/**
 * Both keys extend this one. TanStack Query matches keys by prefix, so archiveKey alone covers the
 * archive's 'list' and 'size' queries together.
 */
const tournamentsKey = ['director', 'tournaments']
export const currentTournamentsKey = [...tournamentsKey, 'current']
export const archiveKey = [...tournamentsKey, 'archive']

/** With the club whose it is: here are those of all clubs. */
export type DirectedTournament = Tournament & { club: { id: string; name: string } | null }

/**
 * A function, so each caller gets a fresh query to extend. "Not true" also keeps rows where
 * is_archived is null, which a comparison with false would drop. Ordering by id as well gives rows
 * with an equal created_at a fixed order.
 */
const selectTournaments = () =>
  backendClient
    .from('tournaments')
    .select('*, club:clans(id, name)')
    .not('is_archived', 'is', true)
    .order('created_at', { ascending: false })
    .order('id')

const readCurrentTournaments = () => readAllRows(selectTournaments)

export const askForTournamentList = () => askAhead(currentTournamentsKey, readCurrentTournaments)

/** Every tournament the director may see, newest first, but for the archive. */
export const useTournamentList = () =>
  useLiveQuery<DirectedTournament[]>({
    queryKey: currentTournamentsKey,
    queryFn: readCurrentTournaments,
    // Reuses the same selection, so a re-read row has the same columns and club, and one archived
    // meanwhile is no longer returned.
    readRows: (ids) => unwrap(selectTournaments().in('id', ids)),
    newRows: 'first',
    follows: 'admin:tournaments',
  })

/**
 * Selects only some columns, so an archived row is not a full Tournament.
 */
const readArchive = () =>
  readAllRows(() =>
    backendClient
      .from('tournaments')
      .select(
        'id, name, status, start_time, finished_at, participation_fee, buy_in, max_players, is_published, is_archived, club:clans(id, name)',
      )
      .eq('is_archived', true)
      .order('created_at', { ascending: false })
      .order('id'),
  )

/**
 * Derived from what readArchive returns, so the type follows its column list.
 */
export type ArchivedTournament = Awaited<ReturnType<typeof readArchive>>[number]

/** Read when somebody opens it. */
export const useArchivedTournaments = () =>
  useQuery({ queryKey: [...archiveKey, 'list'], queryFn: readArchive })

/** How many there are, without reading them. */
export const useArchiveSize = () =>
  useQuery({
    queryKey: [...archiveKey, 'size'],
    queryFn: async () => {
      // With head set, the backend answers with the exact count and no rows.
      const rows = backendClient.from('tournaments').select('id', { count: 'exact', head: true })
      const { count, error } = await rows.eq('is_archived', true)
      // Thrown so that the query ends in its error state; otherwise a failed read would pass as an
      // archive of size 0.
      if (error) throw error
      return count ?? 0
    },
  })

/*
 * Joins the entries of one tournament with its tables in play, and derives from both who is still
 * in, what is watched and the latest actions there.
 */
import { backendNow } from '@/core/backend/backend-time.ts'
import { type OnlineTournament, useOnlineEntries } from '../../tournaments/queries.ts'
import { findWatched, readActions, readEntrants } from './live-data.ts'
import { useTournamentPlay } from './queries.ts'

/** Who is still in, and the hand that is watched. */
export function useTournamentLiveData({ id }: Pick<OnlineTournament, 'id'>) {
  const entries = useOnlineEntries(id)
  const { data: tables = [] } = useTournamentPlay(id)
  // Read once per render, so that both derivations below judge by the same moment.
  const now = backendNow()
  const watched = findWatched(tables, now)
  return {
    entries,
    entrants: readEntrants(entries.data ?? [], tables, now),
    recentActions: readActions(watched, entries.data ?? []),
    watched,
    tables,
  }
}

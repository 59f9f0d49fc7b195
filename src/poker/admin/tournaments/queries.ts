/*
 * Reads the administrators' list of online tournaments, page by page and by name, and the totals
 * over them. Both queries follow the same live channel and share the first part of their keys, so
 * one key can refresh them together after a write.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readPage } from '@/core/backend/read-page.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { patternsOf } from '@/core/reading/word-patterns.ts'
import { unwrap } from '@/core/writing/write.ts'
import { withEntryCount } from '../../tournaments/queries.ts'
import { GATHER_MS, PAGE } from '../queries.ts'

/**
 * TanStack Query matches keys by their beginning, so this one covers each search, each page and
 * the totals.
 */
export const HELD_TOURNAMENTS = ['held tournaments']

/**
 * `HeldTournament` is derived from what this returns, so dropping a column from the select also
 * takes it from the type that the acts use.
 */
async function readTournaments(sought: string, page: number) {
  // Each pattern adds another condition on the name, so a tournament must match all of them.
  // Without patterns the list isn't narrowed.
  const list = patternsOf(sought)
    .reduce(
      (found, pattern) => found.ilike('name', pattern),
      backendClient.from('online_poker_tournaments').select(
        `id, name, description, status, is_ending, buy_in, min_players, max_players, current_level, small_blind,
         big_blind, prize_pool, guaranteed_prize_pool, tickets_for_top, auto_start,
         scheduled_start_at, started_at, latest_start, entries:online_poker_tournament_participants(count)`,
        { count: 'exact' },
      ),
    )
    .neq('entries.status', 'cancelled')
    .order('created_at', { ascending: false })
    .order('id')
  // The filter on `entries.status` narrows the embedded count, not the tournaments: one whose
  // entries were all cancelled is still listed. Ordering by id after the creation time settles
  // ties, so rows don't move between pages.
  const { rows, found } = await readPage(list, page, PAGE)
  return { rows: rows.map(withEntryCount), found }
}

/** An online tournament as administrators list it. */
export type HeldTournament = Awaited<ReturnType<typeof readTournaments>>['rows'][number]

/** All that ever were, the newest first. */
export const useHeldTournaments = (sought: string, page: number) =>
  useLiveQuery({
    queryKey: [...HELD_TOURNAMENTS, sought, page],
    queryFn: () => readTournaments(sought, page),
    placeholderData: keepPreviousData,
    follows: 'online:all',
    gatherMs: GATHER_MS,
  })

/**
 * This key has two parts and a list key three, so even a search for "totals" can't share its cache
 * entry.
 */
export const useTournamentTotals = () =>
  useLiveQuery({
    queryKey: [...HELD_TOURNAMENTS, 'totals'],
    queryFn: () => unwrap(backendClient.rpc('get_online_tournament_totals')),
    follows: 'online:all',
    gatherMs: GATHER_MS,
  })

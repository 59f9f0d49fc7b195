/*
 * Reads what belongs to one tournament: entries, queue, open requests, bounties and whether it has
 * been rated. The live hooks are built alike, with a key that holds the tournament id, a function
 * that reads everything, and a `follows` name made from the same id. Entries can also be read by
 * row id, through the same select, so both ways give rows of one shape. The rating check is a
 * plain query that follows nothing.
 */
import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isLive } from '../record/statuses.ts'
import type { TournamentBountyTarget } from './knockouts/knockouts.ts'
import { type TournamentQueueEntry, tournamentQueue } from './queue.ts'

const WITH_PLAYER = '*, player:players(id, name, avatar_url, elo_rating, games_played, wins)'

/**
 * Makes a new query at each call, so that a caller can add its own filter, as readRows does.
 * Entries stored at the same moment tie on created_at; the id settles the tie and keeps the order
 * the same from one read to the next.
 */
const selectEntries = (tournamentId: string) =>
  backendClient
    .from('tournament_registrations')
    .select(WITH_PLAYER)
    .eq('tournament_id', tournamentId)
    .order('created_at')
    .order('id')

export const readEntries = (tournamentId: string) => readAllRows(() => selectEntries(tournamentId))

/**
 * Follows from the select above: a column added to or taken from WITH_PLAYER changes this type.
 */
export type Entry = Awaited<ReturnType<typeof readEntries>>[number]

export const entriesKey = (tournamentId: string) => ['tournament', tournamentId, 'registrations']

/** A tournament's entries with their players, first come first. */
export function useEntries(tournamentId: string | undefined) {
  return useLiveQuery<Entry[]>({
    queryKey: entriesKey(tournamentId ?? ''),
    queryFn: () => readEntries(tournamentId ?? ''),
    // The tournament filter still holds here, so an id from another tournament brings no row.
    readRows: (ids) => unwrap(selectEntries(tournamentId ?? '').in('id', ids)),
    gatherMs: 100,
    enabled: Boolean(tournamentId),
    follows: `tournament:${tournamentId}:entries`,
  })
}

/** Who waits for a place, in order. */
export const useQueue = (tournamentId: string) =>
  useLiveQuery<TournamentQueueEntry[]>({
    queryKey: ['tournament', tournamentId, 'queue'],
    queryFn: () => tournamentQueue.getQueueForTournament(tournamentId),
    follows: `tournament:${tournamentId}:queue`,
  })

/** How many players ask the director for something; `hasRequest` says the same of one of them. */
export function useRequestCount(tournament: Tables<'tournaments'> | undefined) {
  const tournamentId = tournament?.id
  // Null unless the tournament is live and has a start; then requests for a seat are not counted,
  // only re-entries and add-ons.
  const startedAt = tournament && isLive(tournament.status) ? tournament.started_at : null
  // Put together even when startedAt is null, but added to the filter only when it is set. The
  // quotes keep the dots and colons of the time from being read as filter syntax.
  const asksForSeat = `and(status.eq.registered,is_own.is.true,answered_at.is.null,created_at.gt."${startedAt}")`
  return useLiveQuery<number>({
    queryKey: ['tournament', tournamentId, 'requests', startedAt],
    queryFn: async () => {
      // Asks for the number without the rows. An entry that meets several of the conditions counts
      // once.
      const { count, error } = await backendClient
        .from('tournament_registrations')
        .select('id', { count: 'exact', head: true })
        .eq('tournament_id', tournamentId ?? '')
        .or(`pending_reentry.is.true,pending_addon.is.true${startedAt ? `,${asksForSeat}` : ''}`)
      if (error) throw error
      return count ?? 0
    },
    enabled: Boolean(tournamentId),
    follows: `tournament:${tournamentId}:entries`,
  })
}

/** Players on whose heads the director has put a price, while it can be won. */
export function useBountyTargets(tournamentId: string) {
  return useLiveQuery<TournamentBountyTarget[]>({
    queryKey: ['tournament', tournamentId, 'bounties'],
    queryFn: () =>
      unwrap(
        backendClient
          .from('tournament_bounty_targets')
          .select('id, player_id, bounty_rps, is_active')
          .eq('tournament_id', tournamentId)
          .eq('is_active', true),
      ),
    follows: `tournament:${tournamentId}:bounties`,
  })
}

/** Whether the places of a finished tournament have been turned into ratings. */
export const isRated = async (tournamentId: string) =>
  (await unwrap(backendClient.from('game_results').select('id').eq('tournament_id', tournamentId).limit(1)))
    .length > 0

export const isRatedKey = (tournamentId: string) => ['tournament', tournamentId, 'is rated']

/**
 * Until there is an answer data is undefined, which does not mean the same as false.
 */
export const useIsRated = (tournamentId: string, isFinished: boolean) =>
  useQuery({
    queryKey: isRatedKey(tournamentId),
    queryFn: () => isRated(tournamentId),
    enabled: isFinished,
  })

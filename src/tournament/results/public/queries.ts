import { keepPreviousData } from '@tanstack/react-query'
import dayjs from 'dayjs'
import { readAllRows, readFirstRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { readPlayed } from '../read-played.ts'

interface FinishedFilter {
  clubId?: string
  /** Part of a tournament's name, or of a player's who took part. */
  sought?: string
  from?: Date
  /** The first moment that is not meant any more. */
  to?: Date
  limit?: number
  /** Leaves out the clubs that open by a direct link only. */
  isPublic?: boolean
}

const PAGE = 30

/** Finished tournaments with their winners, the newest first. */
export function useFinishedList(filter: FinishedFilter) {
  const { clubId, sought = '', from, to, limit = PAGE, isPublic = false } = filter
  return useLiveQuery({
    queryKey: ['finished', clubId ?? null, isPublic, sought, from?.getTime(), to?.getTime(), limit],
    queryFn: () =>
      readFirstRows(limit, 100, (part) =>
        unwrap(
          backendClient.rpc('find_finished_tournaments', {
            p_clan_id: clubId,
            p_public_only: isPublic,
            p_sought: sought.trim(),
            p_from: from?.toISOString(),
            p_to: to?.toISOString(),
            ...part,
          }),
        ),
      ),
    placeholderData: keepPreviousData,
    follows: clubId ? `club:${clubId}:tournaments` : 'tournaments:published',
    gatherMs: 3000,
  })
}

export type FinishedTournament = NonNullable<ReturnType<typeof useFinishedList>['data']>[number]

/** The months in which a club has finished tournaments, the newest first: 2027-01. */
export const useFinishedMonths = (clubId: string) =>
  useLiveQuery({
    queryKey: ['finished', clubId, 'months'],
    async queryFn() {
      const tournaments = await readAllRows(() =>
        backendClient
          .from('tournaments')
          .select('start_time')
          .eq('clan_id', clubId)
          .eq('is_published', true)
          .in('status', ['finished', 'completed'])
          .order('start_time', { ascending: false })
          .order('id'),
      )
      return [...new Set(tournaments.map(({ start_time }) => dayjs(start_time).format('YYYY-MM')))]
    },
    follows: `club:${clubId}:tournaments`,
    gatherMs: 3000,
  })

async function readLines(tournamentId: string) {
  const [played, entries] = await Promise.all([
    readPlayed(tournamentId),
    readAllRows(() =>
      backendClient
        .from('tournament_registrations')
        .select('player_id, reentries, additional_sets')
        .eq('tournament_id', tournamentId)
        .order('id'),
    ),
  ])
  return { ...played, entries }
}

/** How one of them was played out; read once somebody opens it. */
export const useFinishedLines = (tournamentId: string) =>
  useLiveQuery({
    queryKey: ['finished', tournamentId, 'lines'],
    queryFn: () => readLines(tournamentId),
    follows: `tournament:${tournamentId}:results`,
  })

interface ResultsLeader {
  id: string
  name: string
  avatar_url: string | null
  change: number
  games: number
  wins: number
}

/** What all of a club's tournaments come to. */
export const useResultsOverview = (clubId: string) =>
  useLiveQuery({
    queryKey: ['finished', clubId, 'overview'],
    async queryFn() {
      const [overview] = await unwrap(backendClient.rpc('get_results_overview', { p_clan_id: clubId }))
      return {
        tournaments: overview?.tournaments ?? 0,
        participants: overview?.participants ?? 0,
        leader: overview?.leader_name ?? null,
        leaderPoints: overview?.leader_points ?? 0,
        top: (overview?.top ?? []) as unknown as ResultsLeader[],
      }
    },
    follows: `club:${clubId}:rating`,
    gatherMs: 3000,
  })

import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { isRefusal, unwrap } from '@/core/writing/write.ts'
import { previewResults } from './actions.ts'
import type { ExplainedResult } from './points.ts'
import { readPlayed } from './read-played.ts'

/** The ratings that the players of a tournament have in its club. */
async function readClubRatings(tournamentId: string, clubId: string | null): Promise<Record<string, number>> {
  if (!clubId) return {}
  const entries = await readAllRows(() =>
    backendClient
      .from('tournament_registrations')
      .select('player_id, player:players(club_ratings(elo_rating))')
      .eq('tournament_id', tournamentId)
      .eq('player.club_ratings.clan_id', clubId)
      .order('id'),
  )
  return Object.fromEntries(
    entries.flatMap(({ player_id, player: { club_ratings } }) =>
      club_ratings.map(({ elo_rating }) => [player_id, elo_rating] as const),
    ),
  )
}

async function readResults(tournamentId: string, clubId: string | null) {
  const [played, payouts, clubRatings] = await Promise.all([
    readPlayed(tournamentId),
    unwrap(
      backendClient
        .from('tournament_payouts')
        .select('place, percentage, rps_points')
        .eq('tournament_id', tournamentId)
        .order('place'),
    ),
    readClubRatings(tournamentId, clubId),
  ])
  return { ...played, payouts, clubRatings }
}

const resultsKey = (tournamentId: string) => ['tournament', tournamentId, 'results']

/** All that a tournament has left so far: `describeClubResults` makes of it what is shown. */
export const useTournamentResults = (tournament: { id: string; clan_id: string | null }) =>
  useLiveQuery({
    queryKey: resultsKey(tournament.id),
    queryFn: () => readResults(tournament.id, tournament.clan_id),
    follows: [
      `tournament:${tournament.id}:results`,
      `tournament:${tournament.id}:payouts`,
      `tournament:${tournament.id}:knockouts`,
      `tournament:${tournament.id}:bounties`,
    ],
  })

export type TournamentResults = Awaited<ReturnType<typeof readResults>>

/** A result with its player. */
export type StoredResult = TournamentResults['results'][number]

const MOST_RECENT = 20

const readRecentResults = () =>
  unwrap(
    backendClient
      .from('game_results')
      .select(
        'id, position, elo_change, created_at, player:players(id, name, avatar_url), tournament:tournaments(name, participation_fee, buy_in)',
      )
      .order('created_at', { ascending: false })
      .order('position')
      .limit(MOST_RECENT),
  )

export type RecentResult = Awaited<ReturnType<typeof readRecentResults>>[number]

/** Results come with the end of a tournament. */
const WITH_RESULTS = { follows: 'admin:tournaments', gatherMs: 2000 } as const

/** The newest results of all clubs. */
export const useRecentResults = () =>
  useLiveQuery({ queryKey: ['results', 'recent'], queryFn: readRecentResults, ...WITH_RESULTS })

const TOP_PLAYERS = 10

/** The highest ratings over all clubs, of those who have played, with their share of games won in per cent. */
export const useTopPlayers = () =>
  useLiveQuery({
    ...WITH_RESULTS,
    queryKey: ['players', 'top'],
    queryFn: async () => {
      const players = await unwrap(
        backendClient
          .from('players')
          .select('id, name, avatar_url, elo_rating, games_played, wins, results:game_results(count)')
          .eq('is_gone', false)
          .order('elo_rating', { ascending: false })
          .limit(TOP_PLAYERS),
      )
      return players
        .filter(({ results }) => results[0]?.count)
        .map((player) => ({ ...player, winRate: (100 * player.wins) / (player.games_played || 1) }))
    },
  })

/** Finished tournaments with the number of their entries, the latest first; of one club or of all. */
export const useFinishedTournaments = (clubId?: string | null) =>
  useLiveQuery({
    queryKey: ['tournaments', 'finished', clubId ?? 'all'],
    queryFn: () =>
      readAllRows(() => {
        const finished = backendClient
          .from('tournaments')
          .select(
            'id, name, status, clan_id, participation_fee, buy_in, points_per_rouble, finished_at, entries:tournament_registrations(count)',
          )
          .in('status', ['finished', 'completed'])
          .order('finished_at', { ascending: false, nullsFirst: false })
          .order('id')
        return clubId ? finished.eq('clan_id', clubId) : finished
      }),
    follows: clubId ? `club:${clubId}:tournaments` : 'admin:tournaments',
  })

/** What a finished tournament's places would bring, and why. */
export const usePreviewedResults = (tournamentId: string) =>
  useLiveQuery({
    queryKey: ['tournament', tournamentId, 'preview'],
    queryFn: () =>
      previewResults(tournamentId).catch((error): ExplainedResult[] => {
        // Nobody has a place: a history that a club brought along is like that.
        if (isRefusal(error)) return []
        throw error
      }),
    follows: [
      `tournament:${tournamentId}:payouts`,
      `tournament:${tournamentId}:entries`,
      `tournament:${tournamentId}:results`,
    ],
  })

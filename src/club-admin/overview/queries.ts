/*
 * Reads what the club's overview shows and keeps it current. Each reading hook pairs a query key
 * with the subjects whose changes concern it and hands both to useLiveQuery. The open tournaments
 * go further: their last known answer decides which extra subjects are followed. useIsLive stands
 * apart, as it reads nothing and only listens to whether a subject is joined or lost.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { isOnline } from '@/core/backend/connection.ts'
import { followSubject, type Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isLive, OPEN_STATUSES } from '@/tournament/record/statuses.ts'
import { type ClubCounts, startsOfDays } from './figures.ts'

/**
 * The last part keeps the overview's queries for one club apart in the cache; two queries with the
 * same part would overwrite each other's answers.
 */
const overviewKey = (clubId: string, part: string) => ['club', clubId, 'overview', part]

/**
 * Tournaments that start at the same time are ordered by id, so rows don't change places from one
 * read to the next.
 */
async function readOpenTournaments(clubId: string) {
  const rows = await unwrap(
    backendClient
      .from('tournaments')
      .select(
        'id, name, status, start_time, max_players, current_level, current_small_blind, current_big_blind, timer_duration, timer_remaining, level_started_at, level_left, counts:tournament_counts(entries, reentries, playing, rps_pool)',
      )
      .eq('clan_id', clubId)
      .in('status', OPEN_STATUSES)
      .is('is_forgotten', false)
      .order('start_time')
      .order('id'),
  )
  // The joined counts arrive as a list, of which the first row is taken. A tournament without such
  // a row gets zeros, so callers can add up and compare without checking for null.
  return rows.map(({ counts: [counts], ...tournament }) => ({
    ...tournament,
    counts: {
      entries: counts?.entries ?? 0,
      reentries: counts?.reentries ?? 0,
      playing: counts?.playing ?? 0,
      rps_pool: counts?.rps_pool ?? 0,
    },
  }))
}

/**
 * Derived from the query, so a column added to or dropped from the select changes this type with
 * it.
 */
export type OpenTournament = Awaited<ReturnType<typeof readOpenTournaments>>[number]

/** Tournaments that are still to be played or under way, the first to begin first. */
export function useOpenTournaments(clubId: string) {
  const queryKey = overviewKey(clubId, 'open')
  // This is the answer of the very query below, read from the cache. With nothing cached, only the
  // club's subject is followed; with two running tournaments known, it is 1 + 2 * 2 = 5 subjects.
  const known = useQueryClient().getQueryData<OpenTournament[]>(queryKey) ?? []
  // Entries and the clock are told under the tournament's own subjects.
  const running = known
    .filter(({ status }) => isLive(status))
    .flatMap(({ id }): Subject[] => [`tournament:${id}:entries`, `tournament:${id}:clock`])
  return useLiveQuery<OpenTournament[]>({
    queryKey,
    queryFn: () => readOpenTournaments(clubId),
    follows: [`club:${clubId}:tournaments`, ...running],
  })
}

export function useClubFigures(clubId: string) {
  // Local midnights, sent as UTC instants, so the database counts by the user's days and not by
  // its own. They stay the same all day, which keeps the key from changing on each render.
  const days = startsOfDays(new Date(backendNow())).map((day) => day.toISOString())
  return useLiveQuery<ClubCounts>({
    // From midnight on it is another week.
    queryKey: [...overviewKey(clubId, 'figures'), days[0]],
    queryFn: async () => {
      const [figures] = await unwrap(
        backendClient.rpc('get_club_figures', { p_clan_id: clubId, p_days: days }),
      )
      return figures as ClubCounts
    },
    follows: [`club:${clubId}:tournaments`, `club:${clubId}:members`, `club:${clubId}:rating`],
    gatherMs: 1000,
  })
}

/**
 * Shared by the last finished tournaments and the top players.
 */
const MOST_LISTED = 5

/**
 * Both statuses count as ended. Rows without finished_at go last, as a descending order would
 * otherwise put nulls first and fill the list with them.
 */
const readLastFinished = (clubId: string) =>
  unwrap(
    backendClient
      .from('tournaments')
      .select('id, name, finished_at, start_time')
      .eq('clan_id', clubId)
      .in('status', ['finished', 'completed'])
      .order('finished_at', { ascending: false, nullsFirst: false })
      .order('id')
      .limit(MOST_LISTED),
  )

export const useLastFinished = (clubId: string) =>
  useLiveQuery({
    queryKey: overviewKey(clubId, 'finished'),
    queryFn: () => readLastFinished(clubId),
    follows: `club:${clubId}:tournaments`,
  })

/**
 * Members who have not played a game are left out, so a new club gets an empty list. Equal ratings
 * are ordered by player_id, which also settles who makes the last place.
 */
const readTopPlayers = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_ratings')
      .select('player_id, elo_rating, games_played, wins, player:players(id, name, avatar_url)')
      .eq('clan_id', clubId)
      .gt('games_played', 0)
      .order('elo_rating', { ascending: false })
      .order('player_id')
      .limit(MOST_LISTED),
  )

export const useClubTopPlayers = (clubId: string) =>
  useLiveQuery({
    queryKey: overviewKey(clubId, 'top'),
    queryFn: () => readTopPlayers(clubId),
    follows: `club:${clubId}:rating`,
  })

/** Whether this screen hears of changes right now. */
export function useIsLive(subject: Subject): boolean {
  // Until the first answer it counts as begun.
  const [isLive, setIsLive] = useState(isOnline)
  // Another subject ends the old subscription before the new one begins, and so does leaving the
  // screen. The changes themselves are ignored, since only joining and losing matter here.
  useEffect(() => {
    const stop = followSubject(subject, {
      joined: () => setIsLive(true),
      lost: () => setIsLive(false),
      changed: () => {},
    })
    return stop
  }, [subject])
  return isLive
}

/*
 * Reads ratings that span clubs from two database functions and hands them to components as live
 * queries. In both, a reader unwraps the answer and fills nulls with zeros or empty lists, so that
 * components get plain numbers and arrays. Both queries follow the same 'players:all' changes with
 * the same gathering time, and the exported types are derived from what the readers return.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { readFirstRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { ColouredClub } from './ClubDots.tsx'

export const CROSS_RATING_PAGE = 50

/** Each answer adds up a whole city's ratings: several results that come together are read once. */
const GATHER_MS = 5000

export interface CrossRatingOptions {
  /** Only who has played there. */
  clubId: string | null
  sought: string
  /** Who gained most in the last month comes first. */
  byMonth: boolean
  limit: number
  /** Only he, with his place among them all. */
  playerId?: string
}

async function readCrossRating({ clubId, sought, byMonth, limit, playerId }: CrossRatingOptions) {
  // `part` comes from the paging helper for each call and is spread last, so nothing before it can
  // override its values.
  const rows = await readFirstRows(limit, 200, (part) =>
    unwrap(
      backendClient.rpc('get_cross_rating', {
        p_clan_id: clubId,
        p_sought: sought,
        p_by_month: byMonth,
        p_player_id: playerId,
        ...part,
      }),
    ),
  )
  // The total is taken from the first row, so an answer without rows gives `found` 0. The cast of
  // `clubs` checks nothing at run time: its shape must be kept in step with the database function.
  return {
    found: rows[0]?.found ?? 0,
    players: rows.map(({ elo_rating, rating, month_change, clubs, trend, ...player }) => ({
      ...player,
      elo_rating: elo_rating ?? 0,
      rating: rating ?? 0,
      monthChange: month_change ?? 0,
      trend: trend ?? [],
      clubs: clubs as unknown as (ColouredClub & { games: number })[],
    })),
  }
}

/** A player with his form over all public clubs: `rating`. */
export type CrossRatedPlayer = Awaited<ReturnType<typeof readCrossRating>>['players'][number]

/**
 * The whole options object is part of the key, so each mix of club, search text, order, limit and
 * player is cached apart. The earlier rows stay as placeholder while a new key loads: raising the
 * limit from 50 to 100 doesn't empty the list.
 */
export const useCrossRating = (options: CrossRatingOptions) =>
  useLiveQuery({
    queryKey: ['cross-rating', options],
    queryFn: () => readCrossRating(options),
    placeholderData: keepPreviousData,
    follows: 'players:all',
    gatherMs: GATHER_MS,
  })

interface RatedClub {
  id: string
  name: string
  logo_url: string | null
  primary_color: string | null
  players: number
  average: number
  leader: string | null
}

interface Leader {
  id: string
  name: string
  avatar_url: string | null
  rating: number
  month_change: number
}

/**
 * One row is expected; without it the counts are 0 and the lists empty. The lists are cast as they
 * come, so risers keep `month_change`, unlike the `monthChange` of the long list.
 */
async function readOverview() {
  const [row] = await unwrap(backendClient.rpc('get_cross_rating_overview'))
  return {
    players: row?.players ?? 0,
    clubs: row?.clubs ?? 0,
    inSeveralClubs: row?.in_several_clubs ?? 0,
    bestClubs: (row?.best_clubs ?? []) as unknown as RatedClub[],
    champions: (row?.champions ?? []) as unknown as (Leader & { clubs: ColouredClub[] })[],
    risers: (row?.risers ?? []) as unknown as Leader[],
  }
}

export type CrossRatingOverview = Awaited<ReturnType<typeof readOverview>>

export const useCrossRatingOverview = () =>
  useLiveQuery({
    queryKey: ['cross-rating-overview'],
    queryFn: readOverview,
    follows: 'players:all',
    gatherMs: GATHER_MS,
  })
